#pragma once

#include <string>

#include "engine/scene/node.h"
#include "protocol/game/relearning.h"

// Shortens both sides of a fraction to thousands: "1500/2300" reads "1k/2k". Any other text stays.
std::string parseLabelData(const std::string& text);

// Puts six coloured segments behind the meter's frame, each with the figures of one category.
void fillGanttBarChart(engine::Node& meter, const RelearningStruct& statistics);
