#pragma once

#include <algorithm>
#include <cstdint>

// Keeps logins that fail again and again from following each other without a breath. After an end the next login may
// begin at once; when that one does not open the stream either, the pause grows from one second to a minute.
class LoginPace {
public:
    void OnOpen() { ends_ = 0; }
    void OnEnd() { ++ends_; }

    bool IsRetryFailed() const { return ends_ > 1; }
    std::uint64_t PauseMilliseconds() const {
        return IsRetryFailed() ? 1000 * std::min(std::uint64_t{60}, std::uint64_t{1} << std::min(ends_ - 2, 6)) : 0;
    }

private:
    int ends_ = 0;  // since the stream was last open, the end of that one too
};
