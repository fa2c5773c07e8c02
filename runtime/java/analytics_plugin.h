#pragma once

#include "java/plugin.h"

namespace engine {

// Only called, by the names of its methods; it reports nothing.
class AnalyticsPlugin : public Plugin {
public:
    using Plugin::Plugin;
};

}  // namespace engine
