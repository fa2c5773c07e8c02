#pragma once

#include <string>

#include "engine/actions/actions.h"

// Returns an action that shows the frames "<framePrefix><firstNumber>.png" to "<framePrefix><lastNumber>.png" on a
// sprite, once. Counts down if `firstNumber` is greater than `lastNumber`.
engine::Action playFrames(const std::string& framePrefix, int firstNumber, int lastNumber, float secondsPerFrame);
