#pragma once

#include <string>

#include "engine/scene/node.h"
#include "protocol/game/relearning.h"

// Shortens the numbers of a fraction if they are 1000 or more: "1500/800" becomes "1k/800". Returns a text without a
// slash unchanged.
std::string parseLabelData(const std::string& text);

// Adds six coloured segments behind the frame of the meter. Each segment shows the numbers of one category.
void fillGanttBarChart(engine::Node& meter, const RelearningStruct& statistics);
