#pragma once

#include <benchmark/benchmark.h>

#include <string_view>
#include <vector>

namespace bench {

enum class Goal { AtMost, AtLeast };

double median(std::vector<double> figures);

// Reports a measured value and its goal. ./bench repeats these reports at the end. Call this function after the timed
// loop. The name must not contain "|".
void report(std::string_view what, double figure, Goal kind, double goal, std::string_view unit);

}  // namespace bench
