#pragma once

#include <cstdint>
#include <ctime>

// Measures the processor time that this process uses.
class QbTimer {
public:
    void start() {
        if (started_) return;
        started_ = true;
        reset();
    }
    void pause() {
        if (!isActive()) return;
        paused_ = true;
        ticking_ = false;
        pauseTicks_ = std::clock();
    }
    void resume() {
        if (!paused_) return;
        paused_ = false;
        ticking_ = true;
        startTicks_ += std::clock() - pauseTicks_;
    }
    void stop() { started_ = ticking_ = false; }
    void reset() {
        paused_ = false;
        ticking_ = true;
        startTicks_ = std::clock();
    }

    bool isStarted() const { return started_; }
    bool isStopped() const { return !started_; }
    bool isPaused() const { return paused_; }
    bool isActive() const { return started_ && !paused_; }

    std::uint64_t getTimeElapsed() const {  // in milliseconds
        if (!started_) return 0;
        const std::clock_t now = ticking_ ? std::clock() : pauseTicks_;
        return static_cast<std::uint64_t>(static_cast<double>(now - startTicks_) / CLOCKS_PER_SEC * 1000);
    }

private:
    std::clock_t startTicks_ = 0, pauseTicks_ = 0;
    bool started_ = false, paused_ = false, ticking_ = false;
};
