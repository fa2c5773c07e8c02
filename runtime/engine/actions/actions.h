#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/core/geometry.h"

// Actions change a node over time: node->run(sequence(wait(0.5f), moveTo(0.2f, {x, y}), call([...] { ... }))). An
// Action is only a description. It can run on many nodes, and each run has its own progress. Times are in seconds.
namespace engine {

class ActionDefinition;
class Node;
struct RunningAction;

class Action {
public:
    explicit Action(std::shared_ptr<const ActionDefinition> definition) : definition_(std::move(definition)) {}
    const ActionDefinition& definition() const { return *definition_; }

private:
    std::shared_ptr<const ActionDefinition> definition_;
};

// Refers to an action that was started on a node, without keeping it alive. Stopping an ended action has no effect.
class ActionHandle {
public:
    ActionHandle() = default;
    explicit ActionHandle(std::weak_ptr<RunningAction> run) : runningAction_(std::move(run)) {}

    bool isRunning() const;
    void stop();

private:
    std::weak_ptr<RunningAction> runningAction_;
};

Action sequence(std::vector<Action> actions);
Action parallel(std::vector<Action> actions);
template <typename... More>
Action sequence(Action first, More... more) {
    return sequence(std::vector<Action>{std::move(first), std::move(more)...});
}
template <typename... More>
Action parallel(Action first, More... more) {
    return parallel(std::vector<Action>{std::move(first), std::move(more)...});
}
// A repeated action starts at most one repetition per frame step.
Action repeat(int times, Action action);
Action repeatForever(Action action);

Action wait(float seconds);
Action call(std::function<void()> function);

Action moveTo(float seconds, Vec2 position);
Action moveBy(float seconds, Vec2 distance);
Action bezierTo(float seconds, Vec2 control1, Vec2 control2, Vec2 end);
Action scaleTo(float seconds, float scale);
Action scaleTo(float seconds, float scaleX, float scaleY);
Action rotateBy(float seconds, float degreesClockwise);
Action fadeTo(float seconds, int opacity);
Action fadeIn(float seconds);
Action fadeOut(float seconds);
Action blink(float seconds, int times);

// With an exponent above 1, easeIn makes the action start slowly: its progress t becomes t^exponent. easeOut makes it
// end slowly, with t^(1/exponent).
Action easeIn(Action action, float exponent);
Action easeOut(Action action, float exponent);

// Creates a new kind of action. `createFunction` is called when the action begins. It reads what it needs from the node
// and returns a function that changes the node. That function is called with the progress from 0 to 1, and with exactly
// 1 at the end.
using TweenFunction = std::function<void(float progress)>;
Action tween(float seconds, std::function<TweenFunction(Node&)> createFunction);

}  // namespace engine
