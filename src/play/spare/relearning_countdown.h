#pragma once

#include <cstdint>

#include "engine/text/label.h"
#include "table/table_records.h"

// A circular countdown for a whole relearning game. No screen uses this class. The position of this node is its center.
class RelearningCountdown : public engine::Node {
public:
    explicit RelearningCountdown(const RelearningTimeLimit& times);

private:
    void relearningTimerScheduler();

    std::int64_t endTime_;
    engine::Ref<engine::Node> badge_;
    engine::Ref<engine::Label> seconds_;
};
