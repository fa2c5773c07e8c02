#pragma once

#include "engine/scene/node.h"
#include "results/outcome.h"

// Creates the mark that is shown on a player's picture in the result: a rosette with the place, the stamp for a
// completed penalty word, or the sign for a player who has left. Returns null for the other outcomes.
engine::Ref<engine::Node> makeOutcomeMark(Outcome outcome);
