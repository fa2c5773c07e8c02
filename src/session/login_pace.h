#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>

// Keeps logins that fail again and again from following each other without a breath. After an end the next login may
// begin at once; when that one does not last either, the pause grows from one second to a minute. Times are in
// milliseconds.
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

    // The login after an end has not even opened the stream.
    bool IsRetryFailed() const { return ends_since_open_ > 1; }
    std::uint64_t PauseMilliseconds() const {
        if (ends_in_a_row_ < 2) return 0;
        return 1000 * std::min(std::uint64_t{60}, std::uint64_t{1} << std::min(ends_in_a_row_ - 2, 6));
    }

private:
    static constexpr std::uint64_t kLastingStream = 30'000;

    std::optional<std::uint64_t> opened_at_;
    int ends_in_a_row_ = 0;    // since a stream has last lasted, the end of that one too
    int ends_since_open_ = 0;  // the same since one was open at all
};
