#include "engine/actions/action_player.h"

#include "engine/actions/action_kind.h"
#include "engine/scene/director.h"

namespace engine {

RunningAction::RunningAction(Node& on, Action what, unsigned step)
    : node(on), action(std::move(what)), startedIn(step) {}

RunningAction::~RunningAction() = default;

bool RunningAction::goesOn() const { return !stopped && node.isOnStage(); }

ActionPlayer::ActionPlayer() = default;
ActionPlayer::~ActionPlayer() = default;

ActionRun ActionPlayer::run(Node& node, Action action) {
    auto run = std::make_shared<RunningAction>(node, std::move(action), director().stepNumber());
    runs_.add(&node, run);
    return ActionRun(run);
}

template <typename Predicate>
void ActionPlayer::stopIf(const Node& node, Predicate predicate) {
    for (const auto& run : runs_.remove(&node, predicate)) {
        run->stopped = true;
        if (run->progress) run->progress->stop();
    }
}

void ActionPlayer::stop(const RunningAction& run) {
    stopIf(run.node, [&](const RunningAction& candidate) { return &candidate == &run; });
}

void ActionPlayer::stopAll(const Node& node) {
    stopIf(node, [](const RunningAction&) { return true; });
}

void ActionPlayer::step(float dt) {
    runs_.callEach([&](RunningAction& run) {
        if (!run.goesOn()) return;
        const Ref<Node> kept = &run.node;
        if (!run.progress) run.progress = run.action.kind().start(run.node);
        const bool ended = run.progress->advance(run.node.countsInStep(run.startedIn) ? dt : 0, run).has_value();
        if (!ended || run.stopped) return;
        run.stopped = true;
        runs_.remove(&run.node, [&](const RunningAction& candidate) { return &candidate == &run; });
    });
}

bool ActionRun::isRunning() const {
    const auto run = run_.lock();
    return run && !run->stopped;
}

void ActionRun::stop() {
    if (const auto run = run_.lock()) director().actions().stop(*run);
}

}  // namespace engine
