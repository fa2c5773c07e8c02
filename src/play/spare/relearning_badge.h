#pragma once

#include <cstdint>

#include "engine/text/label.h"
#include "table/table_records.h"

// A round countdown of a whole relearning game, for the board's upper right corner (0.9, 0.87). No game shows one.
// Placed by its middle.
class RelearningBadge : public engine::Node {
public:
    explicit RelearningBadge(const TableRelearning& times);

private:
    void relearningTimerScheduler();

    std::int64_t endTime_;
    engine::Ref<engine::Node> badge_;
    engine::Ref<engine::Label> seconds_;
};
