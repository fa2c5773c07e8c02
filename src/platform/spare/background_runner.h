#pragma once

#include <memory>

#include "talk/thread.h"

namespace quobi {

// Receives a message every 100 ms on a separate thread, for work in the background. Does nothing if it is created
// without a thread.
class BackgroundRunner : public talk_base::MessageHandler {
public:
    static BackgroundRunner* getInstance();

    explicit BackgroundRunner(std::unique_ptr<talk_base::Thread> runner = nullptr) : runner_(std::move(runner)) {}
    ~BackgroundRunner() override { Stop(); }

    void Start() {}
    void Stop();
    void FlushAllEvents() {}

    void OnMessage(talk_base::Message* message) override;

private:
    std::unique_ptr<talk_base::Thread> runner_;
};

}  // namespace quobi
