#pragma once

#include <memory>
#include <vector>

#include "engine/actions.h"

// Plays the actions of all nodes, in the order in which they were started. Nodes use it through run() and
// stopActions(). The actions of a node rest while it is off the stage.
namespace engine {

class ActionPlayer {
public:
    ActionPlayer();
    ~ActionPlayer();

    ActionRun run(Node& node, Action action);
    void stopAll(Node& node);

    // For the frame step.
    void step(float dt);

private:
    std::vector<std::shared_ptr<RunningAction>> runs_;
};

}  // namespace engine
