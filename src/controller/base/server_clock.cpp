#include "controller/base/server_clock.h"

#include "engine/device/device_clock.h"
#include "talk/clock.h"

namespace roles {
namespace {

constexpr double kPromptReply = 2;
constexpr double kNoTime = 1e11;  // seconds since 1970; later times are invalid

double steadySeconds() { return static_cast<double>(talk_base::Time()) / 1000; }

}  // namespace

ServerClock::ServerClock() : ahead_(engine::currentTime() - steadySeconds()) {}

double ServerClock::now() const { return ahead_ + steadySeconds(); }

bool ServerClock::learn(double time, double waited) {
    if (time <= 0 || time >= kNoTime) return false;
    const bool isPrompt = waited <= kPromptReply;
    if (isPrompt || waited <= shortestWait_) {
        ahead_ = time + waited - steadySeconds();
        shortestWait_ = waited;
    }
    return isPrompt;
}

}  // namespace roles
