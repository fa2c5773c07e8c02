/*
 * Turns the answers of a round into penalty letters, and the final state of the seats into ranks,
 * prizes and account statistics. For each scored round, assignPenaltyLetters() advances
 * last_scored_round, which limits the answers that count in the ranking. At the end, sortByRank()
 * must run before assignOutcomes(), which relies on the order, and updatePlayerStatistics() then
 * reads the outcome.
 */
#include "practice/tables/scoring.h"

#include <algorithm>
#include <tuple>

namespace practice {
namespace {

constexpr int xp_for_right_answer = 10;
constexpr int xp_for_trophy = 15;

// Returns a key for sorting. The best player has the smallest key.
auto rankingKey(const Seat& seat) {
    // False sorts before true, so seats that are present and playing lead. Values are negated
    // where more is better: a player who is out after round 7 (-7) ranks before one who is out
    // after round 4 (-4).
    return std::tuple(!seat.isPresent(), !seat.isPlaying(), seat.isPlaying() ? 0 : -seat.last_scored_round,
                      seat.penalty_letter_count, -seat.rightAnswerCount());
}

}  // namespace

void assignPenaltyLetters(const Round& round, const std::vector<Seat*>& contestants) {
    std::vector<Seat*> losers;
    Seat* slowest = nullptr;
    for (const auto seat : contestants) {
        seat->last_scored_round = round.number;
        const auto answer = seat->answerTo(round);
        if (!answer || !answer->is_right) {
            losers.push_back(seat);
        } else if (!slowest || answer->duration >= slowest->answerTo(round)->duration) {
            // On equal times, the later seat in the list counts as the slowest.
            slowest = seat;
        }
    }
    // Without losers, all contestants have answered correctly, so slowest is set. A lone
    // contestant gets no letter.
    if (losers.empty() && contestants.size() > 1) losers.push_back(slowest);
    for (const auto seat : losers) {
        if (++seat->penalty_letter_count == std::ssize(penalty_word)) seat->state = Seat::State::Out;
    }
}

const Seat* findFastestRightAnswer(const Round& round, const std::vector<Seat*>& contestants) {
    const Seat* fastest = nullptr;
    for (const auto seat : contestants) {
        const auto answer = seat->answerTo(round);
        if (answer && answer->is_right && (!fastest || answer->duration < fastest->answerTo(round)->duration))
            fastest = seat;
    }
    return fastest;
}

void sortByRank(std::vector<Seat*>& seats) {
    // The answer time is compared here but is not part of rankingKey(), so assignOutcomes() can
    // treat seats that differ only in time as tied.
    std::stable_sort(seats.begin(), seats.end(), [](const Seat* left, const Seat* right) {
        return std::pair(rankingKey(*left), left->totalAnswerTime()) <
               std::pair(rankingKey(*right), right->totalAnswerTime());
    });
}

Outcome outcomeForPosition(int position) {
    constexpr const char* podium[] = {"win", "runner_up", "second_runner_up"};
    if (position > std::ssize(podium)) return {.position = position, .type = "lost"};
    return {.position = position, .type = podium[position - 1], .trophies = 4 - position};
}

void assignOutcomes(const std::vector<Seat*>& ranked_seats, std::int64_t pot) {
    const auto winners = std::count_if(ranked_seats.begin(), ranked_seats.end(), [&](const Seat* seat) {
        return rankingKey(*seat) == rankingKey(*ranked_seats.front());
    });
    int position = 0;
    for (const auto seat : ranked_seats) {
        if (++position <= winners) {
            seat->outcome = outcomeForPosition(1);
            // The first seat also gets the remainder, so that the whole pot is shared out: 100
            // coins for three winners give 34, 33 and 33.
            seat->outcome.coins = pot / winners + (position == 1 ? pot % winners : 0);
            if (winners > 1) seat->outcome.type = "draw";
        } else if (seat->isPlaying()) {
            // Positions continue after tied seats: behind two winners, the next player is third
            // and gets 4 - 3 = 1 trophy.
            seat->outcome = outcomeForPosition(position);
        } else {
            seat->outcome = {.position = position, .type = seat->stateName()};
        }
    }
}

void updateQuestionHistory(Account& person, const Question& question, const Answer* answer) {
    ++person.asked_question_counts[question.category];
    if (answer && answer->is_right) {
        ++person.right_answer_counts[question.category];
        person.last_wrong_answers.erase(question.key);
    } else {
        person.last_wrong_answers[question.key] = answer ? answer->text : "";
    }
}

void updatePlayerStatistics(const Seat& seat) {
    auto& person = *seat.account;
    person.xp += xp_for_right_answer * seat.rightAnswerCount() + xp_for_trophy * seat.outcome.trophies;
    person.trophies += seat.outcome.trophies;
    if (seat.outcome.position == 1) {
        ++person.wins;
        // The streak is positive for wins and negative for losses. A loss after three wins gives
        // min(3, 0) - 1 = -1.
        person.win_loss_streak = std::max(person.win_loss_streak, 0) + 1;
    } else {
        ++person.losses;
        person.win_loss_streak = std::min(person.win_loss_streak, 0) - 1;
    }
}

}  // namespace practice
