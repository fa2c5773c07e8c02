/*
 * Computes the displayed amount from the server's last amount and the pending changes, and works
 * out whether the server's amount already contains a change.
 */
#include "controller/economy/balance.h"

#include <algorithm>
#include <limits>

namespace roles {

std::int64_t Balance::displayedAmount() const {
    std::int64_t sum = serverAmount_;
    for (const auto& [cause, change] : pendingChanges_) {
        // On overflow, the sum becomes the largest value for a gain or 0 for a loss, and the loop
        // continues from there.
        if (!__builtin_add_overflow(sum, change.amount, &sum)) continue;
        sum = change.amount > 0 ? std::numeric_limits<std::int64_t>::max() : 0;
    }
    return std::max<std::int64_t>(sum, 0);
}

void Balance::setServerAmount(std::int64_t amount) {
    serverAmount_ = std::max<std::int64_t>(amount, 0);
    std::erase_if(pendingChanges_, [](const auto& entry) { return entry.second.isConfirmed; });
}

void Balance::confirmPendingChange(const std::string& cause) {
    const auto found = pendingChanges_.find(cause);
    if (found == pendingChanges_.end()) return;
    PendingChange& pending = found->second;
    const std::int64_t serverChange = serverAmount_ - pending.serverAmountWhenAdded;
    // Example: with 100 when added and a pending +50, a server amount of 150 includes the change,
    // but 120 does not. For -30, 70 or less includes it.
    const bool isIncluded = pending.amount > 0 ? serverChange >= pending.amount : serverChange <= pending.amount;
    if (isIncluded) {
        pendingChanges_.erase(found);
    } else {
        pending.isConfirmed = true;
    }
}

void Balance::cancelPendingChange(const std::string& cause) {
    const auto found = pendingChanges_.find(cause);
    // A confirmed change stays until the next server amount, because the server has already made
    // it.
    if (found != pendingChanges_.end() && !found->second.isConfirmed) pendingChanges_.erase(found);
}

void Balance::cancelPendingChangesExcept(const std::string& cause) {
    std::erase_if(pendingChanges_, [&cause](const auto& entry) { return entry.first != cause; });
}

}  // namespace roles
