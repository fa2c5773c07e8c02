#pragma once

#include <functional>

#include "talk/thread.h"

namespace quobi {

// A thread that runs functions in the order in which they were posted. The destructor waits until all waiting functions
// have run.
class Worker : private talk_base::MessageHandler {
public:
    Worker();
    ~Worker() override;

    void post(std::function<void()> function);

private:
    void OnMessage(talk_base::Message* message) override;

    talk_base::Thread thread_;
};

}  // namespace quobi
