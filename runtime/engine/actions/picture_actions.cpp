/*
 * Builds tween actions that play a frame animation on a sprite and move a progress bar to a
 * percentage. Both give tween a setup function that checks the node's type and returns the
 * function applying each progress value; a node of another type gets one that does nothing.
 */
#include <algorithm>

#include "engine/actions/action_definition.h"
#include "engine/pictures/frame_animation.h"
#include "engine/pictures/progress_node.h"
#include "engine/pictures/sprite.h"

namespace engine {

Action animate(Ref<FrameAnimation> animation) {
    const auto count = animation ? static_cast<int>(animation->frames().size()) * animation->loopCount() : 0;
    const float seconds = count > 0 ? static_cast<float>(count) * animation->secondsPerFrame() : 0;
    return tween(seconds, [animation, count](Node& node) -> TweenFunction {
        auto* sprite = as<Sprite>(&node);
        if (!sprite || count <= 0) return [](float) {};
        // Starting shown at -1 makes the first call set a picture even when due is 0. With 4
        // frames and 2 loops, count is 8, progress 0.5 gives due 4, and 4 % 4 is frame 0 again;
        // progress 1 is capped at 7, frame 3.
        return [sprite, animation, count, shown = -1](float progress) mutable {
            // Adding 1e-3 makes up for rounding errors. Otherwise a picture could be shown one step too late.
            const int due = std::min(static_cast<int>(progress * static_cast<float>(count) + 1e-3f), count - 1);
            if (due == shown) return;
            shown = due;
            sprite->setFrame(animation->frames()[due % animation->frames().size()]);
        };
    });
}

Action progressTo(float seconds, float percentage) {
    return tween(seconds, [percentage](Node& node) -> TweenFunction {
        auto* bar = as<ProgressNode>(&node);
        if (!bar) return [](float) {};
        // The start value is read when the setup function runs, not when progressTo is called.
        return [bar, from = bar->percentage(), percentage](float progress) {
            bar->setPercentage(interpolate(from, percentage, progress));
        };
    });
}

}  // namespace engine
