#pragma once

#include <functional>

#include "engine/scene/node.h"

// A panel or dialog ignores taps for this many seconds after it appears. A tap in this time was probably meant for
// something that the panel now covers.
inline constexpr float kFirstMoments = 0.4f;

// Covers everything in its parent node. While `isBlocking` returns true, no touch reaches the parent's other children
// or the nodes behind the parent.
class Lid : public engine::Node {
public:
    explicit Lid(std::function<bool()> isClosed);

    static void putOn(engine::Node& node, std::function<bool()> isClosed);

    bool isClosed() const { return isClosed_(); }

private:
    std::function<bool()> isClosed_;
};
