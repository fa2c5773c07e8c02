#pragma once

#include <vector>

#include "practice/house/house.h"
#include "practice/tables/seat.h"

// What a game brings only when a person has asked for it on the page behind the promotion button.
namespace practice {

// After the first of the rounds come an advertisement and a survey.
void addRareRounds(std::vector<Round>& rounds, House& house);

}  // namespace practice
