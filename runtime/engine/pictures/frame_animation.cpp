#include "engine/pictures/frame_animation.h"

namespace engine {

FrameAnimation::FrameAnimation(std::vector<Ref<Frame>> frames, float secondsPerFrame, int rounds)
    : frames_(std::move(frames)), secondsPerFrame_(secondsPerFrame), rounds_(rounds) {
    std::erase(frames_, nullptr);
}

}  // namespace engine
