#pragma once

#include "engine/actions/actions.h"
#include "engine/core/reentrant_list.h"

// Runs the actions of all nodes in the order in which they were started. Nodes use it through Node::run() and
// Node::stopActions(). The actions of a node pause while it is off the stage.
namespace engine {

class ActionPlayer {
public:
    ActionPlayer();
    ~ActionPlayer();

    ActionHandle run(Node& node, Action action);
    void stop(const RunningAction& run);
    void stopActionsOf(const Node& node);

    // Returns the number of actions that have not ended, for tests.
    int count() const { return runningActions_.count(); }

    // Advances the actions of the nodes on the stage.
    void step(float dt);

private:
    template <typename Predicate>
    void stopMatchingActions(const Node& node, Predicate predicate);
    ReentrantList<RunningAction> runningActions_;
};

}  // namespace engine
