#include "goals.h"

#include <sstream>

namespace bench {

void report(benchmark::State& state, std::string_view what, double figure, Goal kind, double goal,
            std::string_view unit) {
    const bool met = kind == Goal::AtMost ? figure <= goal : figure >= goal;
    std::ostringstream line;
    line.precision(3);
    line << "goal | " << what << " | " << figure << ' ' << unit << " | "
         << (kind == Goal::AtMost ? "at most " : "at least ") << goal << ' ' << unit << (met ? "" : " | MISSED");
    state.SetLabel(line.str());
}

}  // namespace bench
