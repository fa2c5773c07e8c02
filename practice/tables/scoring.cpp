#include "practice/tables/scoring.h"

#include <algorithm>
#include <tuple>

namespace practice {
namespace {

constexpr int xp_for_right_answer = 10;
constexpr int xp_for_trophy = 15;

// Returns a key for sorting. The best player has the smallest key.
auto merit(const Seat& seat) {
    return std::tuple(!seat.isHere(), !seat.plays(), seat.plays() ? 0 : -seat.last_round, seat.letters,
                      -seat.rightAnswers());
}

}  // namespace

void dealLetters(const Round& round, const std::vector<Seat*>& contestants) {
    std::vector<Seat*> losers;
    Seat* slowest = nullptr;
    for (const auto seat : contestants) {
        seat->last_round = round.number;
        const auto answer = seat->answerTo(round);
        if (!answer || !answer->right) {
            losers.push_back(seat);
        } else if (!slowest || answer->time >= slowest->answerTo(round)->time) {
            slowest = seat;
        }
    }
    if (losers.empty() && contestants.size() > 1) losers.push_back(slowest);
    for (const auto seat : losers) {
        if (++seat->letters == std::ssize(penalty_word)) seat->state = Seat::State::Out;
    }
}

const Seat* fastestRight(const Round& round, const std::vector<Seat*>& contestants) {
    const Seat* fastest = nullptr;
    for (const auto seat : contestants) {
        const auto answer = seat->answerTo(round);
        if (answer && answer->right && (!fastest || answer->time < fastest->answerTo(round)->time)) fastest = seat;
    }
    return fastest;
}

void rank(std::vector<Seat*>& seats) {
    std::stable_sort(seats.begin(), seats.end(), [](const Seat* one, const Seat* other) {
        return std::pair(merit(*one), one->thinkingTime()) < std::pair(merit(*other), other->thinkingTime());
    });
}

Outcome outcomeOfPlace(int place) {
    constexpr const char* podium[] = {"win", "runner_up", "second_runner_up"};
    if (place > std::ssize(podium)) return {.place = place, .type = "lost"};
    return {.place = place, .type = podium[place - 1], .trophies = 4 - place};
}

void decideOutcomes(const std::vector<Seat*>& ranked, std::int64_t pot) {
    const auto winners = std::count_if(ranked.begin(), ranked.end(),
                                       [&](const Seat* seat) { return merit(*seat) == merit(*ranked.front()); });
    int place = 0;
    for (const auto seat : ranked) {
        if (++place <= winners) {
            seat->outcome = outcomeOfPlace(1);
            seat->outcome.coins = pot / winners + (place == 1 ? pot % winners : 0);
            if (winners > 1) seat->outcome.type = "draw";
        } else if (seat->plays()) {
            seat->outcome = outcomeOfPlace(place);
        } else {
            seat->outcome = {.place = place, .type = seat->stateName()};
        }
    }
}

void remember(Account& person, const Question& question, const Answer* answer) {
    ++person.seen[question.category];
    if (answer && answer->right) {
        ++person.known[question.category];
        person.missed.erase(question.key);
    } else {
        person.missed[question.key] = answer ? answer->text : "";
    }
}

void addToCareer(const Seat& seat) {
    auto& person = *seat.account;
    person.xp += xp_for_right_answer * seat.rightAnswers() + xp_for_trophy * seat.outcome.trophies;
    person.trophies += seat.outcome.trophies;
    if (seat.outcome.place == 1) {
        ++person.wins;
        person.streak = std::max(person.streak, 0) + 1;
    } else {
        ++person.losses;
        person.streak = std::min(person.streak, 0) - 1;
    }
}

}  // namespace practice
