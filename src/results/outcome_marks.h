#pragma once

#include "engine/scene/node.h"
#include "results/outcome.h"

// What is pinned to a player's picture, in the ranking and on the own card: the rosette with the place, the penalty
// stamp, or the sign of one who has left. Null for the other outcomes.
engine::Ref<engine::Node> makeOutcomeMark(Outcome outcome);
