#pragma once

#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "engine/core/object.h"
#include "talk/sigslot.h"

// A request that is made until the server has answered it for good: after a refusal again, ever more seldom, and after
// the next login at once. What it is made for holds it: the asking ends with that, and with the account. Insist in
// request.h makes one. Main thread only.
class Insistence final : public engine::Object, public sigslot::has_slots<> {
public:
    enum class Repeats { Always, UntilSent };

    bool IsOver() const { return !job_; }

    // For Insist. The job sends the request, and whoever hears the answer is kept until the end.
    void Begin(std::function<void()> job, std::shared_ptr<void> listener, Repeats repeats);
    void OnReply(bool for_good);

private:
    void Ask();
    void OnLoggedIn();
    void End();

    std::function<void()> job_;  // null when it is over
    std::shared_ptr<void> listener_;
    int refusals_ = 0;  // in a row, in this login
};

// For an owner who asks for several things at a time. It forgets those that are over.
class Insistences {
public:
    void Add(engine::Ref<Insistence> one) {
        std::erase_if(open_, [](const auto& each) { return each->IsOver(); });
        open_.push_back(std::move(one));
    }

private:
    std::vector<engine::Ref<Insistence>> open_;
};
