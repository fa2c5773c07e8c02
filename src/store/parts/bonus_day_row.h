#pragma once

#include <cstdint>

#include "widgets/kit/lists.h"

// A day in the calendar of the daily bonus. It shows the number of the day, the coins, and whether the day is in the
// past, today or in the future.
class BonusDayRow : public CustomTableViewCell {
public:
    static constexpr engine::Size kSize{529, 91};

    // The first day is day 1.
    BonusDayRow(int day, int today, std::int64_t coins);
};
