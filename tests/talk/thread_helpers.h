#pragma once

#include <functional>
#include <latch>
#include <utility>

#include "talk/thread.h"

namespace talk_test {

// Calls a function for each message.
class CallbackHandler : public talk_base::MessageHandler {
public:
    explicit CallbackHandler(std::function<void(talk_base::Message*)> function) : function_(std::move(function)) {}
    void OnMessage(talk_base::Message* message) override { function_(message); }

private:
    std::function<void(talk_base::Message*)> function_;
};

// Waits until the thread has processed all messages that are due, and the messages that were posted by their handlers.
inline void ProcessPostedMessages(talk_base::Thread& thread) {
    for (int round = 0; round < 2; ++round) {
        std::latch reached(1);
        CallbackHandler last([&](talk_base::Message*) { reached.count_down(); });
        thread.Post(&last);
        reached.wait();
        CallbackHandler next([](talk_base::Message*) {});
        // Waits until the handler of the previous message has returned.
        thread.Send(&next);
    }
}

}  // namespace talk_test
