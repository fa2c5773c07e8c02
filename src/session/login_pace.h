#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>

// Calculates the delay before the next login, so that the client does not connect continuously while logins fail. A
// lost connection also counts as a failed login. The first retry may begin immediately. Before each further retry, the
// delay grows, from one second to one minute.
class LoginPace {
public:
    void OnOpen(std::uint64_t now) {
        opened_at_ = now;
        ends_since_open_ = 0;
    }
    void OnEnd(std::uint64_t now) {
        if (opened_at_ && now - *opened_at_ >= kLastingStream) ends_in_a_row_ = 0;
        opened_at_.reset();
        ++ends_in_a_row_;
        ++ends_since_open_;
    }

    // Returns whether at least two logins in a row have failed.
    bool IsRetryFailed() const { return ends_since_open_ > 1; }
    std::uint64_t PauseMilliseconds() const {
        if (ends_in_a_row_ < 2) return 0;
        return 1000 * std::min(std::uint64_t{60}, std::uint64_t{1} << std::min(ends_in_a_row_ - 2, 6));
    }

private:
    static constexpr std::uint64_t kLastingStream = 30'000;

    std::optional<std::uint64_t> opened_at_;
    // Both counters also count lost connections.
    int ends_in_a_row_ = 0;
    int ends_since_open_ = 0;
};
