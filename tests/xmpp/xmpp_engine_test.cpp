#include <gtest/gtest.h>
#include "xmpp/xmpp_engine.h"
