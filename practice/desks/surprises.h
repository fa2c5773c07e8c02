#pragma once

#include <vector>

#include "practice/game_records.h"
#include "practice/house/house.h"
#include "practice/tables/hall.h"

// What is otherwise hard to meet, on demand: for tests, and for the page behind the promotion button.
namespace practice {

struct SurpriseOnOffer {
    Surprise surprise;
    const char* caption;
};

const std::vector<SurpriseOnOffer>& surprisesOnOffer();

// What does not come by itself, but waits until the person goes there. For the page only.
struct Preparation {
    const char* caption;
    const char* way;  // there
    void (*make)(House& house, Account& person);
};

const std::vector<Preparation>& preparationsOnOffer();

void spring(Surprise surprise, House& house, Hall& hall, Account& person);

}  // namespace practice
