#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>

// Calculates the delay before the next login, so that the client does not connect continuously while logins fail. A
// lost connection also counts as a failed login. The first retry may begin immediately. Before each further retry, the
// delay grows, from one second to one minute.
class LoginBackoff {
public:
    void OnLoginSucceeded(std::uint64_t now_ms) {
        logged_in_at_ms_ = now_ms;
        failed_logins_since_success_ = 0;
    }
    void OnLoginFailed(std::uint64_t now_ms) {
        if (logged_in_at_ms_ && now_ms - *logged_in_at_ms_ >= kStableConnectionMilliseconds)
            failed_logins_since_stable_connection_ = 0;
        logged_in_at_ms_.reset();
        ++failed_logins_since_stable_connection_;
        ++failed_logins_since_success_;
    }

    // Returns whether at least two failures have followed the last successful login.
    bool HasRetryFailed() const { return failed_logins_since_success_ > 1; }
    std::uint64_t DelayMilliseconds() const {
        if (failed_logins_since_stable_connection_ < 2) return 0;
        return 1000 *
               std::min(std::uint64_t{60}, std::uint64_t{1} << std::min(failed_logins_since_stable_connection_ - 2, 6));
    }

private:
    static constexpr std::uint64_t kStableConnectionMilliseconds = 30'000;

    std::optional<std::uint64_t> logged_in_at_ms_;
    // Both counters also count lost connections.
    int failed_logins_since_stable_connection_ = 0;
    int failed_logins_since_success_ = 0;
};
