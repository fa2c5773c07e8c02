#pragma once

#include <vector>

#include "engine/actions/actions.h"
#include "engine/pictures/sheet_frame.h"

// A sequence of frames that a sprite shows one after another: sprite->run(animate(chest)).
namespace engine {

class FrameAnimation : public Object {
public:
    // Ignores null frames.
    FrameAnimation(std::vector<Ref<SheetFrame>> frames, float secondsPerFrame, int loopCount = 1);

    const std::vector<Ref<SheetFrame>>& frames() const { return frames_; }
    float secondsPerFrame() const { return secondsPerFrame_; }
    int loopCount() const { return loopCount_; }

private:
    std::vector<Ref<SheetFrame>> frames_;
    float secondsPerFrame_;
    int loopCount_;
};

// Plays the animation on a sprite, which then keeps showing the last frame.
Action animate(Ref<FrameAnimation> animation);

}  // namespace engine
