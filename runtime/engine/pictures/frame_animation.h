#pragma once

#include <vector>

#include "engine/actions/actions.h"
#include "engine/pictures/frame.h"

// Pictures that follow one another on a sprite: sprite->run(animate(chest)). It holds its frames.
namespace engine {

class FrameAnimation : public Object {
public:
    // Null frames are left out.
    FrameAnimation(std::vector<Ref<Frame>> frames, float secondsPerFrame, int rounds = 1);

    const std::vector<Ref<Frame>>& frames() const { return frames_; }
    float secondsPerFrame() const { return secondsPerFrame_; }
    int rounds() const { return rounds_; }

private:
    std::vector<Ref<Frame>> frames_;
    float secondsPerFrame_;
    int rounds_;
};

// Stays on the last frame.
Action animate(Ref<FrameAnimation> animation);

}  // namespace engine
