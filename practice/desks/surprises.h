#pragma once

#include <vector>

#include "practice/game_records.h"
#include "practice/house/house.h"
#include "practice/tables/hall.h"

// Triggers rare events on request, for tests and for the web page that the promotion button in the lobby opens.
namespace practice {

struct SurpriseOnOffer {
    Surprise surprise;
    const char* caption;
};

const std::vector<SurpriseOnOffer>& surprisesOnOffer();

// An action of the web page that prepares something for later. The person sees the result in the next game or in the
// inbox.
struct Preparation {
    const char* caption;
    const char* way;  // tells the person where to find the result
    void (*make)(House& house, Account& person);
};

const std::vector<Preparation>& preparationsOnOffer();

void spring(Surprise surprise, House& house, Hall& hall, Account& person);

}  // namespace practice
