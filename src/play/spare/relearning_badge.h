#pragma once

#include <cstdint>

#include "engine/text/label.h"
#include "table/table_records.h"

// A round countdown for a whole relearning game. The game does not show it. Its intended place is the upper right
// corner of the board, at 0.9 of the width and 0.87 of the height. The position of this node is its center.
class RelearningBadge : public engine::Node {
public:
    explicit RelearningBadge(const TableRelearning& times);

private:
    void relearningTimerScheduler();

    std::int64_t endTime_;
    engine::Ref<engine::Node> badge_;
    engine::Ref<engine::Label> seconds_;
};
