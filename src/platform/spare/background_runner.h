#pragma once

#include <memory>

#include "talk/thread.h"

namespace quobi {

// Ticks every 100 ms on a thread of its own, for an app that has something to do in the background. Started without a
// thread it does nothing.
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
