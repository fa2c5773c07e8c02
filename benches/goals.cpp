#include "goals.h"

#include <algorithm>
#include <iostream>
#include <sstream>

namespace bench {

double median(std::vector<double> figures) {
    std::ranges::sort(figures);
    return figures.at(figures.size() / 2);
}

void report(std::string_view what, double figure, Goal kind, double goal, std::string_view unit) {
    const bool met = kind == Goal::AtMost ? figure <= goal : figure >= goal;
    std::ostringstream line;
    line.precision(3);
    line << "goal | " << what << " | " << figure << ' ' << unit << " | "
         << (kind == Goal::AtMost ? "at most " : "at least ") << goal << ' ' << unit << (met ? "" : " | MISSED");
    std::cout << line.str() << std::endl;
}

}  // namespace bench
