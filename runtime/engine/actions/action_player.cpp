/*
 * Keeps the started actions in a list keyed by node and advances them in step(). The list has to
 * allow changes while it is being walked, because an advancing action can call functions that
 * start or stop actions. An action leaves the list either through stopMatchingActions(), which
 * also calls stop() on its progress, or in step() after its own end.
 */
#include "engine/actions/action_player.h"

#include "engine/actions/action_definition.h"
#include "engine/scene/director.h"

namespace engine {

RunningAction::RunningAction(Node& targetNode, Action startedAction, unsigned stepNumber)
    : node(targetNode), action(std::move(startedAction)), startedInStep(stepNumber) {}

RunningAction::~RunningAction() = default;

bool RunningAction::canContinue() const { return !isStopped && node.isOnStage(); }

ActionPlayer::ActionPlayer() = default;
ActionPlayer::~ActionPlayer() = default;

ActionHandle ActionPlayer::run(Node& node, Action action) {
    auto run = std::make_shared<RunningAction>(node, std::move(action), director().stepNumber());
    runningActions_.add(&node, run);
    return ActionHandle(run);
}

template <typename Predicate>
void ActionPlayer::stopMatchingActions(const Node& node, Predicate predicate) {
    for (const auto& run : runningActions_.remove(&node, predicate)) {
        run->isStopped = true;
        // Null if the action is stopped before its first update.
        if (run->progress) run->progress->stop();
    }
}

void ActionPlayer::stop(const RunningAction& run) {
    stopMatchingActions(run.node, [&](const RunningAction& candidate) { return &candidate == &run; });
}

void ActionPlayer::stopActionsOf(const Node& node) {
    stopMatchingActions(node, [](const RunningAction&) { return true; });
}

void ActionPlayer::step(float dt) {
    runningActions_.forEach([&](RunningAction& run) {
        if (!run.canContinue()) return;
        // Holds a reference during the update, because a function called by the action could
        // release the node.
        const Ref<Node> kept = &run.node;
        if (!run.progress) run.progress = run.action.definition().start(run.node);
        // A node that should not advance yet still gets an update, with a time of 0.
        const bool ended =
            run.progress->advanceAndGetUnusedTime(run.node.shouldAdvance(run.startedInStep) ? dt : 0, run).has_value();
        // If the action was stopped during the update, stopMatchingActions() has already removed
        // it.
        if (!ended || run.isStopped) return;
        run.isStopped = true;
        runningActions_.remove(&run.node, [&](const RunningAction& candidate) { return &candidate == &run; });
    });
}

bool ActionHandle::isRunning() const {
    const auto run = runningAction_.lock();
    return run && !run->isStopped;
}

void ActionHandle::stop() {
    if (const auto run = runningAction_.lock()) director().actionPlayer().stop(*run);
}

}  // namespace engine
