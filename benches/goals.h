#pragma once

#include <benchmark/benchmark.h>

#include <string_view>
#include <vector>

namespace bench {

enum class Goal { AtMost, AtLeast };

double median(std::vector<double> figures);

// Names a figure that the project has promised; ./bench repeats it in its closing lines.
// Call it after the timed loop: `what` may not hold a "|".
void report(std::string_view what, double figure, Goal kind, double goal, std::string_view unit);

}  // namespace bench
