#pragma once

#include <cstdint>
#include <vector>

#include "practice/tables/seat.h"

// Who gets a letter, who has won, and what that is worth. Rules only: nothing here speaks or pays.
namespace practice {

// A wrong or missing answer earns a letter; if all are right, the slowest does. Six letters are out.
void dealLetters(const Round& round, const std::vector<Seat*>& contestants);
const Seat* fastestRight(const Round& round, const std::vector<Seat*>& contestants);  // may be null

// Best first: the player who has lasted longer, then has fewer letters, more right answers, needed less time.
void rank(std::vector<Seat*>& seats);
// Gives ranked seats their outcome. Those who differ from the first in time only share the pot.
void decideOutcomes(const std::vector<Seat*>& ranked, std::int64_t pot);
Outcome outcomeOfPlace(int place);

// What an answer and a whole game leave in a person's account.
void remember(Account& person, const Question& question, const Answer* answer);
void addToCareer(const Seat& seat);

}  // namespace practice
