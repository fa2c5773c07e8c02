#pragma once

#include <cstdint>
#include <map>
#include <string>

namespace roles {

// An amount that the player owns, such as coins. The displayed amount is the one that the server sent last, plus the
// pending changes, which the game shows before the server has made them. Each pending change has a cause. The change is
// removed when it is confirmed and the server's amount includes it, or when it is cancelled.
class Balance {
public:
    std::int64_t displayedAmount() const;  // never below 0

    // Sets the amount that the server has sent. Removes the confirmed changes, because this amount includes them.
    void setServerAmount(std::int64_t amount);

    // Replaces the earlier pending change with the same cause.
    void addPendingChange(const std::string& cause, std::int64_t amount) {
        pendingChanges_[cause] = {amount, serverAmount_};
    }
    // Called when the server has made the change. Removes the pending change if the current amount already includes it.
    // Otherwise keeps it until the server sends the next amount.
    void confirmPendingChange(const std::string& cause);
    // Removes the pending change, unless the server has confirmed it.
    void cancelPendingChange(const std::string& cause);
    void cancelPendingChangesExcept(const std::string& cause);  // also removes confirmed changes

private:
    struct PendingChange {
        std::int64_t amount = 0;
        std::int64_t serverAmountWhenAdded = 0;
        bool isConfirmed = false;
    };

    std::int64_t serverAmount_ = 0;
    std::map<std::string, PendingChange> pendingChanges_;
};

}  // namespace roles
