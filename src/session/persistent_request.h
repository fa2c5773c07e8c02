#pragma once

#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "engine/core/object.h"
#include "talk/sigslot.h"

// A request that is repeated until the server accepts it or finally rejects it. After a temporary rejection, the
// request is sent again with a delay, which grows each time. After a new login, the request is sent immediately.
//
// The object that needs the reply holds the request. The request is cancelled when that object releases it, or when the
// account changes. RequestUntilAccepted() in request.h creates a request. Main thread only.
class PersistentRequest final : public engine::Object, public sigslot::has_slots<> {
public:
    enum class RepeatMode { UntilAccepted, UntilSent };

    bool IsFinished() const { return !job_; }

    // Called by RequestUntilAccepted(). `job` sends the request. `reply_handler_owner` keeps the handler of the reply
    // alive until the request is finished.
    void Start(std::function<void()> job, std::shared_ptr<void> reply_handler_owner, RepeatMode repeat_mode);
    void OnReply(bool is_final);

private:
    void Send();
    void OnLoggedIn();
    void Finish();

    std::function<void()> job_;  // null when the request is finished
    std::shared_ptr<void> reply_handler_owner_;
    int rejection_count_ = 0;  // consecutive rejections in the current login
};

// Holds several repeated requests of one owner. Adding a request removes the finished ones.
class PersistentRequests {
public:
    void Add(engine::Ref<PersistentRequest> request) {
        std::erase_if(requests_, [](const auto& each) { return each->IsFinished(); });
        requests_.push_back(std::move(request));
    }

private:
    std::vector<engine::Ref<PersistentRequest>> requests_;
};
