#pragma once

#include "java/plugin.h"

namespace engine {

// A plug-in that records events. It has no listener because it reports no results.
class AnalyticsPlugin : public Plugin {
public:
    using Plugin::Plugin;
};

}  // namespace engine
