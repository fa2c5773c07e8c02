#pragma once

#include <functional>

#include "engine/scene/node.h"

// What comes by itself takes no tap in its first moments, since that was meant for what had been there.
inline constexpr float kFirstMoments = 0.4f;

// Lies over all that is in its parent. While it is closed, no touch reaches that or what is behind it.
class Lid : public engine::Node {
public:
    explicit Lid(std::function<bool()> isClosed);

    static void putOn(engine::Node& node, std::function<bool()> isClosed);

    bool isClosed() const { return isClosed_(); }

private:
    std::function<bool()> isClosed_;
};
