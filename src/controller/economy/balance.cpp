#include "controller/economy/balance.h"

#include <algorithm>
#include <limits>

namespace roles {

std::int64_t Balance::shown() const {
    std::int64_t sum = figure_;
    for (const auto& [cause, advance] : advances_) {
        if (!__builtin_add_overflow(sum, advance.amount, &sum)) continue;
        sum = advance.amount > 0 ? std::numeric_limits<std::int64_t>::max() : 0;
    }
    return std::max<std::int64_t>(sum, 0);
}

void Balance::setFigure(std::int64_t figure) {
    figure_ = std::max<std::int64_t>(figure, 0);
    std::erase_if(advances_, [](const auto& entry) { return entry.second.isSettled; });
}

void Balance::settle(const std::string& cause) {
    const auto found = advances_.find(cause);
    if (found == advances_.end()) return;
    Advance& advance = found->second;
    const std::int64_t change = figure_ - advance.figure;
    const bool isIncluded = advance.amount > 0 ? change >= advance.amount : change <= advance.amount;
    if (isIncluded) {
        advances_.erase(found);
    } else {
        advance.isSettled = true;
    }
}

void Balance::withdraw(const std::string& cause) {
    const auto found = advances_.find(cause);
    if (found != advances_.end() && !found->second.isSettled) advances_.erase(found);
}

void Balance::withdrawAllBut(const std::string& cause) {
    std::erase_if(advances_, [&cause](const auto& entry) { return entry.first != cause; });
}

}  // namespace roles
