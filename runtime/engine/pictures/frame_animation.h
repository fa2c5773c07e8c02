#pragma once

#include <vector>

#include "engine/actions/actions.h"
#include "engine/pictures/frame.h"

// A sequence of frames that a sprite shows one after another: sprite->run(animate(chest)).
namespace engine {

class FrameAnimation : public Object {
public:
    // Ignores null frames.
    FrameAnimation(std::vector<Ref<Frame>> frames, float secondsPerFrame, int rounds = 1);

    const std::vector<Ref<Frame>>& frames() const { return frames_; }
    float secondsPerFrame() const { return secondsPerFrame_; }
    int rounds() const { return rounds_; }

private:
    std::vector<Ref<Frame>> frames_;
    float secondsPerFrame_;
    int rounds_;
};

// Plays the animation on a sprite, which then keeps showing the last frame.
Action animate(Ref<FrameAnimation> animation);

}  // namespace engine
