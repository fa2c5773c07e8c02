#pragma once

#include <memory>

#include "talk/thread.h"

namespace quobi {

// A message handler that runs every 100 ms. The caller posts the first message. Each call of OnMessage() then posts the
// next message on the thread `runner`. Do not post a message if `runner` is null.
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
