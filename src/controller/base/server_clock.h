#pragma once

#include <limits>

namespace roles {

// The server's time, in which it names all deadlines. It is counted from the server's own word, on a clock that nobody
// sets: a phone corrects its time of day by itself, and no question may end by that. Until there is a word, the time of
// day at the program's start stands in for it.
class ServerClock {
public:
    ServerClock();

    double now() const;  // in seconds since 1970

    // The server has named its time, after a request that took so many seconds. This clock may now be fast by as many,
    // and show questions as over too early. So the answer to a slow request is used only while there is no better one.
    // False when it is not to be relied on.
    bool learn(double time, double waited);

private:
    double ahead_;  // of the steady clock
    double shortestWait_ = std::numeric_limits<double>::infinity();
};

}  // namespace roles
