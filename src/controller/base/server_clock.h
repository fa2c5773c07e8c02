#pragma once

#include <cmath>
#include <limits>

namespace roles {

// The server's clock. Uses the device's time of day until the server has sent its own time. In both cases, a monotonic
// clock then measures how much time has passed.
//
// Later changes of the device's time of day have no effect. Otherwise a question could end too early when the device
// corrects its time.
class ServerClock {
public:
    ServerClock();

    double now() const;  // in seconds since 1970
    // Returns false while the clock uses the device's time of day.
    bool isSynchronized() const { return std::isfinite(shortestReplyDelaySeconds_); }

    // Sets the clock to `serverTimeSeconds` plus `replyDelaySeconds`, which is the time between the request and the
    // reply. The clock is then ahead by the time that the request took to reach the server, so questions may end too
    // early. Therefore a slow reply is only used if no faster one has arrived. Returns whether the time is valid and
    // the reply was fast enough to rely on it.
    bool synchronize(double serverTimeSeconds, double replyDelaySeconds);

    // Returns the latest `replyDelaySeconds`, which shows how slow the connection is, or 0 before the first reply.
    double latestReplyDelaySeconds() const { return latestReplyDelaySeconds_; }

private:
    double offset_;  // seconds to add to the monotonic clock
    double latestReplyDelaySeconds_ = 0;
    double shortestReplyDelaySeconds_ = std::numeric_limits<double>::infinity();
};

}  // namespace roles
