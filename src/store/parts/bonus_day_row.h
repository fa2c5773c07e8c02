#pragma once

#include <cstdint>

#include "widgets/kit/lists.h"

// One day of the daily bonus: its number, its coins, and whether it is past, today, or still to come.
class BonusDayRow : public CustomTableViewCell {
public:
    static constexpr engine::Size kSize{529, 91};

    // Days count from 1.
    BonusDayRow(int day, int today, std::int64_t coins);
};
