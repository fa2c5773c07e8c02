/*
 * Picks the median of measured values and prints each result beside its goal as one line with
 * fields separated by bars.
 */
#include "goals.h"

#include <algorithm>
#include <iostream>
#include <sstream>

namespace bench {

double median(std::vector<double> values) {
    std::ranges::sort(values);
    // Four values give index 2, the upper of the two middle ones; at() throws if there are none.
    return values.at(values.size() / 2);
}

void report(std::string_view name, double value, Goal kind, double goal, std::string_view unit) {
    const bool met = kind == Goal::AtMost ? value <= goal : value >= goal;
    std::ostringstream line;
    line.precision(3);
    line << "goal | " << name << " | " << value << ' ' << unit << " | "
         << (kind == Goal::AtMost ? "at most " : "at least ") << goal << ' ' << unit << (met ? "" : " | MISSED");
    std::cout << line.str() << std::endl;
}

}  // namespace bench
