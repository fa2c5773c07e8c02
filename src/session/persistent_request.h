#pragma once

#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "engine/core/object.h"
#include "talk/sigslot.h"

// A request that is repeated until it gets a final reply. The handler of the reply decides which replies are final.
// After any other reply, the request is sent again with a delay, which grows each time. After a new login, the request
// is sent immediately. With RepeatMode::UntilSent, it is sent only once, now or after the next login.
//
// The object that needs the reply holds the request. When that object releases the request, or when the account
// changes, the request is no longer repeated, and its reply is ignored. The functions in request.h create most of these
// requests. Main thread only.
class PersistentRequest final : public engine::Object, public sigslot::has_slots<> {
public:
    enum class RepeatMode { UntilAccepted, UntilSent };

    bool IsFinished() const { return !job_; }

    // `job` sends the request. `reply_handler_owner` keeps the handler of the reply alive until the request is
    // finished.
    void Start(std::function<void()> job, std::shared_ptr<void> reply_handler_owner, RepeatMode repeat_mode);
    void OnReply(bool is_final);

private:
    void Send();
    void OnLoggedIn();
    void Finish();

    std::function<void()> job_;  // null when the request is finished
    std::shared_ptr<void> reply_handler_owner_;
    int rejection_count_ = 0;  // replies since the last login that were not final
};

// Holds several requests of one owner. Adding a request removes the finished ones.
class PersistentRequests {
public:
    void Add(engine::Ref<PersistentRequest> request) {
        std::erase_if(requests_, [](const auto& each) { return each->IsFinished(); });
        requests_.push_back(std::move(request));
    }

private:
    std::vector<engine::Ref<PersistentRequest>> requests_;
};
