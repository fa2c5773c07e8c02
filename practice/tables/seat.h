#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "practice/house/account.h"
#include "practice/house/questions.h"

// The records of a game in progress.
namespace practice {

inline const std::string penalty_word = "YARVEL";

// A question as one table asks it.
struct Round {
    const Question* question = nullptr;
    std::string id;
    int number = 0;  // from 1
    std::vector<std::string> options;
    std::string polled;  // what the public would say
    Millis opens = 0;
    Millis closes = 0;
    std::string extra;  // "ad" or "survey": it counts for nothing, and bears the number of the question before it

    bool isExtra() const { return !extra.empty(); }
};

struct Answer {
    std::string text;
    bool right = false;
    Millis time = 0;  // that it took
};

// How a game has ended for a player.
struct Outcome {
    int place = 0;
    std::string type;  // the wire's word: "win", "draw", "runner_up", "second_runner_up", "yarvel", "left", "lost"
    std::int64_t coins = 0;
    int trophies = 0;
};

// One player in one game.
struct Seat {
    enum class State { Playing, Late, Watching, Out, Left };

    Account* account = nullptr;
    State state = State::Playing;
    bool took_part = false;
    int letters = 0;
    int first_round = 1;            // that counts for this player
    int last_round = 0;             // that was judged
    int misses = 0;                 // in a row
    std::map<int, Answer> answers;  // by the round's number
    bool may_answer_again = false;
    bool ran_out_of_power_ups = false;
    int energy = 0;           // that it took
    std::int64_t ticket = 0;  // both lie in the pot
    std::int64_t bid = 0;
    Outcome outcome;
    bool stays = false;  // for the next game

    // How the next result of a round is told; late is when the next question is open.
    enum class Telling { InTime, Late, Twice };
    Telling next_result = Telling::InTime;

    const std::string& id() const { return account->id; }
    bool isPerson() const { return !account->isRobot(); }
    bool plays() const { return state == State::Playing; }
    bool isHere() const { return state != State::Left; }
    std::string word() const { return penalty_word.substr(0, letters); }
    std::string stateName() const;

    const Answer* answerTo(const Round& round) const;
    bool awaits(const Round& round) const { return plays() && !round.isExtra() && !answerTo(round); }
    std::string verdictOn(const Round& round) const;  // "true", "false" or "notanswered"
    int rightAnswers() const;                         // up to the last judged round, like the next
    Millis thinkingTime() const;
};

}  // namespace practice
