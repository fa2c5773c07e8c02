/*
 * Finds and sums up the answers of a seat by round number, so that an extra round, which shares
 * its number with the round before it, leads to the answer of that round.
 */
#include "practice/tables/seat.h"

namespace practice {

std::string Seat::stateName() const {
    // The index is the value of State, so both must keep the same order.
    constexpr const char* names[] = {"playing", "not-playing", "watching", "yarvel", "left"};
    return names[static_cast<int>(state)];
}

const Answer* Seat::answerTo(const Round& round) const {
    const auto found = answers.find(round.number);
    return found == answers.end() ? nullptr : &found->second;
}

std::string Seat::answerStatus(const Round& round) const {
    const auto answer = answerTo(round);
    return !answer ? "notanswered" : answer->is_right ? "true" : "false";
}

int Seat::rightAnswerCount() const {
    int count = 0;
    // Leaves out an answer to a round that has not been scored yet.
    for (const auto& [number, answer] : answers) count += number <= last_scored_round && answer.is_right;
    return count;
}

Millis Seat::totalAnswerTime() const {
    Millis sum = 0;
    for (const auto& [number, answer] : answers) sum += number <= last_scored_round ? answer.duration : 0;
    return sum;
}

}  // namespace practice
