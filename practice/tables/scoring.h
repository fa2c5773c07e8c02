#pragma once

#include <cstdint>
#include <vector>

#include "practice/tables/seat.h"

// The rules for penalty letters, ranks and prizes, and the statistics of the players. These functions neither send
// messages nor move coins.
namespace practice {

// Gives a penalty letter to each player with a wrong or missing answer, or to the slowest of several players if all
// answers are right. A player with six letters has lost.
void assignPenaltyLetters(const Round& round, const std::vector<Seat*>& contestants);
// Returns the player with the fastest right answer, or null if no player has answered correctly.
const Seat* findFastestRightAnswer(const Round& round, const std::vector<Seat*>& contestants);

// Sorts the best player to the front. Players who have left come last. Then compares how long the players stayed in the
// game, their penalty letters, their right answers and their total answer time.
void sortByRank(std::vector<Seat*>& seats);
// Sets the outcome of the ranked seats. If the best players differ only in their answer time, they share the pot.
void assignOutcomes(const std::vector<Seat*>& ranked_seats, std::int64_t pot);
Outcome outcomeForPosition(int position);

void updateQuestionHistory(Account& person, const Question& question, const Answer* answer);
void updatePlayerStatistics(const Seat& seat);

}  // namespace practice
