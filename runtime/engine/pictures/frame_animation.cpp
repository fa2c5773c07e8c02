/*
 * Keeps the frames of an animation in order and drops null ones, which shortens it.
 */
#include "engine/pictures/frame_animation.h"

namespace engine {

FrameAnimation::FrameAnimation(std::vector<Ref<SheetFrame>> frames, float secondsPerFrame, int loopCount)
    : frames_(std::move(frames)), secondsPerFrame_(secondsPerFrame), loopCount_(loopCount) {
    std::erase(frames_, nullptr);
}

}  // namespace engine
