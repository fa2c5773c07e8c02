#pragma once

#include <string>

#include "engine/actions/actions.h"

// Returns an action that shows the frames "<framePrefix><first>.png" to "<framePrefix><last>.png" on a sprite, once.
// Counts down if `first` is greater than `last`.
engine::Action playFrames(const std::string& stem, int first, int last, float secondsPerFrame);
