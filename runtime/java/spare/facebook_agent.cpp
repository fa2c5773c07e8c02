/*
 * Records a request at once, but settles its result in a later frame, so the callback never runs
 * inside login() or callGraph().
 */
#include "java/spare/facebook_agent.h"

#include "engine/core/main_thread.h"

namespace engine {

FacebookAgent& FacebookAgent::instance() {
    static FacebookAgent agent;
    return agent;
}

void FacebookAgent::login(const std::string& permissions, Result result) {
    requests_.push_back({permissions, "login", {}});
    performOnMainThread([this, result = std::move(result)] {
        account_ = known_account_;
        result(isLoggedIn() ? 0 : 1, "");
    });
}

void FacebookAgent::callGraph(Request request, Result result) {
    requests_.push_back(std::move(request));
    performOnMainThread([this, result = std::move(result)] {
        std::string reply;
        // Each callback takes one reply from the front. An empty queue or an empty reply gives
        // code 1.
        if (!replies_.empty()) {
            reply = std::move(replies_.front());
            replies_.pop_front();
        }
        result(reply.empty() ? 1 : 0, reply);
    });
}

}  // namespace engine
