#pragma once

#include "engine/actions/actions.h"
#include "engine/pictures/sprite.h"

// Animations that several screens use. Example: chatButton->run(repeatForever(bounce()));

// One high hop, two low hops, and a pause of 3 s.
engine::Action bounce();
// Shrinks the node briefly and returns it to its normal size. Used for list rows that have been tapped.
engine::Action pulse();
// Returns an action that performs `action` and then removes `node` from its parent. `node` itself must run the returned
// action.
engine::Action removeAfter(engine::Node& node, engine::Action action);

// Creates a loading icon that turns once per second.
engine::Ref<engine::Sprite> makeSpinner();
