#pragma once

#include <functional>

#include "engine/actions/actions.h"
#include "engine/scene/node.h"

// A panel, a dialog or the result of a game ignores taps for this many seconds after it appears. A tap in this time was
// probably meant for something that the panel now covers.
inline constexpr float kIgnoreTapsSeconds = 0.4f;

// Covers everything in its parent node. While `isBlocking` returns true, no new touch reaches the parent's other
// children or the nodes behind the parent.
class TouchBlocker : public engine::Node {
public:
    explicit TouchBlocker(std::function<bool()> isBlocking);

    static void addTo(engine::Node& node, std::function<bool()> isBlocking);
    // Blocks touches for the next kIgnoreTapsSeconds. While the returned action is running, the caller must also ignore
    // the back key.
    static engine::ActionHandle blockFirstTaps(engine::Node& node);

    bool isBlocking() const { return isBlocking_(); }

private:
    std::function<bool()> isBlocking_;
};
