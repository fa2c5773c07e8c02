#pragma once

#include <memory>

#include "talk/thread.h"

namespace quobi {

// Ticks every 100 ms on a thread of its own while the app is in the background. The app starts and stops it,
// but nothing needs the ticks so far: started, it makes no thread.
class BackgroundRunner : public talk_base::MessageHandler {
public:
    static BackgroundRunner* getInstance();

    explicit BackgroundRunner(std::unique_ptr<talk_base::Thread> runner = nullptr) : runner_(std::move(runner)) {}
    ~BackgroundRunner() override { Stop(); }

    void Start() {}
    void Stop();

    void OnMessage(talk_base::Message* message) override;

private:
    std::unique_ptr<talk_base::Thread> runner_;

public:  // Spare: nothing calls these.
    void FlushAllEvents() {}
};

}  // namespace quobi
