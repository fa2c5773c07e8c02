#include "session/insistence.h"

#include <algorithm>
#include <atomic>

#include "engine/scene/director.h"
#include "session/main_app.h"

namespace {

// The timer for the next attempt. It runs for 1 second, then for 2, 4 and so on, up to about four minutes.
constexpr char kPause[] = "pause";
constexpr int kMostDoublings = 8;

// Returns a job that sends its request only once. If the login ends before the job has run, nothing was sent, so the
// next login can still run the job.
std::function<void()> Once(std::function<void()> job) {
    return [job = std::move(job), done = std::make_shared<std::atomic<bool>>(false)] {
        if (!done->exchange(true)) job();
    };
}

}  // namespace

void Insistence::Begin(std::function<void()> job, std::shared_ptr<void> listener, Repeats repeats) {
    job_ = repeats == Repeats::UntilSent ? Once(std::move(job)) : std::move(job);
    listener_ = std::move(listener);
    CJabber::getInstance()->SignalLoggedIn.connect(this, &Insistence::OnLoggedIn);
    if (g_mainApp) g_mainApp->account().SignalChanged.connect(this, &Insistence::End);
    Ask();
}

// Sends the request if a player is logged in. Otherwise the next login sends it.
void Insistence::Ask() { CJabber::getInstance()->StartNotifierTask(job_); }

void Insistence::OnLoggedIn() {
    engine::scheduler().unschedule(*this, kPause);
    refusals_ = 0;
    Ask();
}

void Insistence::OnReply(bool for_good) {
    if (for_good) return End();
    const int pause = 1 << std::min(refusals_++, kMostDoublings);
    engine::scheduler().scheduleOnce(*this, kPause, static_cast<float>(pause), [this] { Ask(); });
}

void Insistence::End() {
    disconnect_all();
    engine::scheduler().unschedule(*this, kPause);
    job_ = nullptr;
    listener_ = nullptr;
}
