#pragma once

#include <limits>
#include <memory>
#include <optional>

#include "engine/actions/actions.h"

// How actions work inside. A kind describes and is shared by all runs; a progress belongs to one run on one
// node and goes with it.
namespace engine {

// Sums of frame times miss a round duration by less than this.
inline constexpr double kTimeTolerance = 1e-4;

// Exactly `to` at the end.
inline float between(float from, float to, float progress) { return progress < 1 ? from + (to - from) * progress : to; }

class ActionProgress;

// One run, as the player keeps it.
struct RunningAction {
    Node& node;
    Action action;
    unsigned startedIn;
    bool stopped = false;
    std::unique_ptr<ActionProgress> progress = nullptr;  // made at the first update

    RunningAction(Node& on, Action what, unsigned step);
    ~RunningAction();

    // False when a call inside has stopped it or taken the node off the stage: the rest must wait.
    bool goesOn() const;
};

class ActionProgress {
public:
    virtual ~ActionProgress() = default;

    // Uses up to `dt` seconds. What is left of them when it has ended; nothing while it goes on.
    virtual std::optional<float> advance(float dt, const RunningAction& run) = 0;
    // Stopped before its end.
    virtual void stop() {}
};

class ActionKind {
public:
    static constexpr float kForever = std::numeric_limits<float>::infinity();

    virtual ~ActionKind() = default;
    virtual float duration() const = 0;
    virtual std::unique_ptr<ActionProgress> start(Node& node) const = 0;
};

}  // namespace engine
