#pragma once

#include <string>

#include "controller/base/game_config.h"

// Whether a page may learn who plays: one over https or of this machine, on a host that the installation or the
// server's configuration names. Links and invitations can lead anywhere else.
bool isOwnPage(const std::string& address, const ConfigValues& config);
