#pragma once

#include <limits>
#include <memory>
#include <optional>

#include "engine/actions/actions.h"

// The implementation of actions. An ActionDefinition describes an action and is shared by all of its runs. An
// ActionProgress belongs to one run on one node.
namespace engine {

// The tolerance for comparing times, in seconds. It is larger than the rounding errors of summed frame times.
inline constexpr double kTimeTolerance = 1e-4;

// Interpolates between two values. Returns exactly `to` at the end, without a rounding error.
inline float interpolate(float from, float to, float progress) {
    return progress < 1 ? from + (to - from) * progress : to;
}

class ActionProgress;

// An action that has been started on a node. Stored by the ActionPlayer.
struct RunningAction {
    Node& node;
    Action action;
    unsigned startedInStep;
    bool isStopped = false;
    std::unique_ptr<ActionProgress> progress = nullptr;  // null until the first step with the node on the stage

    RunningAction(Node& targetNode, Action startedAction, unsigned stepNumber);
    ~RunningAction();

    // Returns false if the action has been stopped or the node is off the stage. A function that the action calls can
    // cause either. The remaining parts of the action must not run then.
    bool canContinue() const;
};

class ActionProgress {
public:
    virtual ~ActionProgress() = default;

    // Runs for at most `dt` seconds. Returns the unused time when the action has ended, and nullopt while it continues.
    virtual std::optional<float> advanceAndGetUnusedTime(float dt, const RunningAction& run) = 0;
    // Called when the action is stopped before its end.
    virtual void stop() {}
};

class ActionDefinition {
public:
    static constexpr float kEndlessDuration = std::numeric_limits<float>::infinity();

    virtual ~ActionDefinition() = default;
    virtual float duration() const = 0;
    virtual std::unique_ptr<ActionProgress> start(Node& node) const = 0;
};

}  // namespace engine
