/*
 * Collects numbered sheet frames in playing order and wraps them in one animation action.
 */
#include "widgets/pictures/numbered_frames.h"

#include "engine/pictures/frame_animation.h"

using namespace engine;

Action playFrames(const std::string& framePrefix, int firstNumber, int lastNumber, float secondsPerFrame) {
    std::vector<Ref<SheetFrame>> frames;
    const int step = firstNumber <= lastNumber ? 1 : -1;
    // Stops one step past the last number, so that its frame is included: 3 to 1 adds 3, 2, 1 and
    // ends at 0. Equal numbers give one frame.
    for (int number = firstNumber; number != lastNumber + step; number += step) {
        frames.push_back(findSheetFrame(framePrefix + std::to_string(number) + ".png"));
    }
    return animate(create<FrameAnimation>(std::move(frames), secondsPerFrame));
}
