#pragma once

#include <cstdint>

#include "engine/text/label.h"
#include "table/table_records.h"

// A circular countdown for a whole relearning game. No screen uses this class. The countdown is designed for the upper
// right corner of the board, at 0.9 of the width and 0.87 of the height. The position of this node is its center.
class RelearningCountdown : public engine::Node {
public:
    explicit RelearningCountdown(const RelearningTimeLimit& times);

private:
    void relearningTimerScheduler();

    std::int64_t endTime_;
    engine::Ref<engine::Node> badge_;
    engine::Ref<engine::Label> seconds_;
};
