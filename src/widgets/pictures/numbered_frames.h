#pragma once

#include <string>

#include "engine/actions/actions.h"

// Shows the frames "<stem><first>.png" to "<stem><last>.png" on a sprite, once; it counts up or down.
engine::Action playFrames(const std::string& stem, int first, int last, float secondsPerFrame);
