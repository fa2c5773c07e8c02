/*
 * Keeps the server's time as an offset to a monotonic clock, so now() is a single addition.
 * synchronize() replaces the offset when a reply is good enough.
 */
#include "controller/base/server_clock.h"

#include "engine/device/device_clock.h"
#include "talk/clock.h"

namespace roles {
namespace {

constexpr double kMaxReplySeconds = 2;
constexpr double kMaxValidTime = 1e11;  // seconds since 1970; later times are invalid

double monotonicSeconds() { return static_cast<double>(talk_base::Time()) / 1000; }

}  // namespace

ServerClock::ServerClock() : offset_(engine::unixTime() - monotonicSeconds()) {}

double ServerClock::now() const { return offset_ + monotonicSeconds(); }

bool ServerClock::synchronize(double serverTimeSeconds, double replyDelaySeconds) {
    latestReplyDelaySeconds_ = replyDelaySeconds;
    if (serverTimeSeconds <= 0 || serverTimeSeconds >= kMaxValidTime) return false;
    const bool isPrompt = replyDelaySeconds <= kMaxReplySeconds;
    // The first valid reply is used at any delay, because the shortest delay starts at infinity.
    // After delays of 5 and 3 seconds, one of 4 is ignored, but one of 1.5 is used.
    if (isPrompt || replyDelaySeconds <= shortestReplyDelaySeconds_) {
        offset_ = serverTimeSeconds + replyDelaySeconds - monotonicSeconds();
        shortestReplyDelaySeconds_ = replyDelaySeconds;
    }
    return isPrompt;
}

}  // namespace roles
