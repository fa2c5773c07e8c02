#pragma once

#include "engine/actions/actions.h"
#include "engine/pictures/sprite.h"

// Movements that several screens share: chatButton->run(forever(bounce())).

// One high hop, two low ones, and a rest of 3 s.
engine::Action bounce();
// How a row answers a tap: it gives way and comes back.
engine::Action pulse();
// For the node to run: when the action is over, the node takes itself off the stage.
engine::Action thenRemove(engine::Node& node, engine::Action action);

// The loading icon, turning once a second for as long as it is on the stage.
engine::Ref<engine::Sprite> makeSpinner();
