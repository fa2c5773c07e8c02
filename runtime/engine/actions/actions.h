#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/core/geometry.h"

// What a node does over time: node->run(sequence(wait(0.5f), moveTo(0.2f, {x, y}), call([...] { ... }))).
// An Action is a description; it may run on many nodes, each run with its own progress. Times in seconds.
namespace engine {

class ActionKind;
class Node;
struct RunningAction;

class Action {
public:
    explicit Action(std::shared_ptr<const ActionKind> kind) : kind_(std::move(kind)) {}
    const ActionKind& kind() const { return *kind_; }

private:
    std::shared_ptr<const ActionKind> kind_;
};

// Tells whether a run goes on. Stopping an ended run does nothing; the handle keeps nothing alive.
class ActionRun {
public:
    ActionRun() = default;
    explicit ActionRun(std::weak_ptr<RunningAction> run) : run_(std::move(run)) {}

    bool isRunning() const;
    void stop();

private:
    std::weak_ptr<RunningAction> run_;
};

Action sequence(std::vector<Action> parts);
Action together(std::vector<Action> parts);
template <typename... More>
Action sequence(Action first, More... more) {
    return sequence(std::vector<Action>{std::move(first), std::move(more)...});
}
template <typename... More>
Action together(Action first, More... more) {
    return together(std::vector<Action>{std::move(first), std::move(more)...});
}
// A round begins at most once per frame step.
Action repeat(int rounds, Action action);
Action forever(Action action);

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

// The progress t of `action` becomes t^rate, or t^(1/rate).
Action easeIn(Action action, float rate);
Action easeOut(Action action, float rate);

// A change of your own: `start` reads what it needs from the node when the run begins, and gives a function
// that is called with the progress from 0 to 1, last with exactly 1.
using Change = std::function<void(float progress)>;
Action change(float seconds, std::function<Change(Node&)> start);

}  // namespace engine
