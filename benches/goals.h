#pragma once

#include <benchmark/benchmark.h>

#include <string_view>
#include <vector>

namespace bench {

enum class Goal { AtMost, AtLeast };

double median(std::vector<double> values);

// Reports a measured value and its goal. ./bench repeats these reports at the end. Call this function after the timed
// loop. The name must not contain "|".
void report(std::string_view name, double value, Goal kind, double goal, std::string_view unit);

}  // namespace bench
