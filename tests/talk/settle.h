#pragma once

#include <functional>
#include <latch>
#include <utility>

#include "talk/thread.h"

namespace talk_test {

// Runs the function for each message.
class Handler : public talk_base::MessageHandler {
public:
    explicit Handler(std::function<void(talk_base::Message*)> function) : function_(std::move(function)) {}
    void OnMessage(talk_base::Message* message) override { function_(message); }

private:
    std::function<void(talk_base::Message*)> function_;
};

// Returns once the thread has run all that was due when it was called, and what that posted in turn.
inline void Settle(talk_base::Thread& thread) {
    for (int round = 0; round < 2; ++round) {
        std::latch reached(1);
        Handler last([&](talk_base::Message*) { reached.count_down(); });
        thread.Post(&last);
        reached.wait();
        Handler next([](talk_base::Message*) {});
        thread.Send(&next);  // by now the last message has ended, not only been heard
    }
}

}  // namespace talk_test
