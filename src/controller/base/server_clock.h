#pragma once

#include <limits>

namespace roles {

// The server's clock, to which all deadlines from the server refer. It starts with a time that the server has sent, and
// then advances with a monotonic clock. It does not use the device's time of day, because the device may correct that
// at any moment, and a question would end too early. Until the server has sent its time, the clock starts with the time
// of day at the program's start.
class ServerClock {
public:
    ServerClock();

    double now() const;  // in seconds since 1970

    // Sets the clock to the time in a reply that took `replySeconds` to arrive. The clock may then be fast by up to
    // `replySeconds`, which would end questions too early. Therefore a slow reply is only used if no faster one has
    // arrived. Returns whether the reply was fast enough to rely on its time.
    bool learn(double time, double waited);

private:
    double ahead_;  // seconds to add to the monotonic clock
    double shortestWait_ = std::numeric_limits<double>::infinity();
};

}  // namespace roles
