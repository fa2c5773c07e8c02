#include "widgets/pictures/numbered_frames.h"

#include "engine/pictures/frame_animation.h"

using namespace engine;

Action playFrames(const std::string& stem, int first, int last, float secondsPerFrame) {
    std::vector<Ref<Frame>> frames;
    const int step = first <= last ? 1 : -1;
    for (int number = first; number != last + step; number += step) {
        frames.push_back(frame(stem + std::to_string(number) + ".png"));
    }
    return animate(create<FrameAnimation>(std::move(frames), secondsPerFrame));
}
