#pragma once

#include <string>

#include "engine/scene/node.h"
#include "protocol/game/relearning.h"

// Shortens both numbers of a fraction to thousands: "1500/2300" becomes "1k/2k". Returns any other text unchanged.
std::string parseLabelData(const std::string& text);

// Adds six coloured segments behind the frame of the meter. Each segment shows the numbers of one category.
void fillGanttBarChart(engine::Node& meter, const RelearningStruct& statistics);
