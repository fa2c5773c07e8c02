#include "session/persistent_request.h"

#include <algorithm>
#include <atomic>

#include "engine/scene/director.h"
#include "session/main_app.h"

namespace {

// The timer for the next attempt. It runs for 1 second, then for 2, 4 and so on, up to about one minute.
constexpr char kRetryTimer[] = "pause";
constexpr int kMaxDoublings = 6;

// Returns a job that sends its request only once. If the login ends before the job has run, nothing was sent, so the
// next login can still run the job.
std::function<void()> MakeSingleUseJob(std::function<void()> job) {
    return [job = std::move(job), done = std::make_shared<std::atomic<bool>>(false)] {
        if (!done->exchange(true)) job();
    };
}

}  // namespace

void PersistentRequest::Start(std::function<void()> job, std::shared_ptr<void> reply_handler_owner,
                              RepeatMode repeat_mode) {
    job_ = repeat_mode == RepeatMode::UntilSent ? MakeSingleUseJob(std::move(job)) : std::move(job);
    reply_handler_owner_ = std::move(reply_handler_owner);
    CJabber::getInstance()->SignalLoggedIn.connect(this, &PersistentRequest::OnLoggedIn);
    if (g_mainApp) g_mainApp->account().SignalAccountChanged.connect(this, &PersistentRequest::Finish);
    Send();
}

// Sends the request if a player is logged in. Otherwise the next login sends it.
void PersistentRequest::Send() { CJabber::getInstance()->StartNotifierTask(job_); }

void PersistentRequest::OnLoggedIn() {
    engine::scheduler().unschedule(*this, kRetryTimer);
    rejection_count_ = 0;
    Send();
}

void PersistentRequest::OnReply(bool is_final) {
    if (is_final) return Finish();
    const int delay_seconds = 1 << std::min(rejection_count_++, kMaxDoublings);
    engine::scheduler().scheduleOnce(*this, kRetryTimer, static_cast<float>(delay_seconds), [this] { Send(); });
}

void PersistentRequest::Finish() {
    disconnect_all();
    engine::scheduler().unschedule(*this, kRetryTimer);
    job_ = nullptr;
    reply_handler_owner_ = nullptr;
}
