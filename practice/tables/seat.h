#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "practice/house/account.h"
#include "practice/house/questions.h"

// The data of a running game.
namespace practice {

inline const std::string penalty_word = "YARVEL";

// A question that a table asks, with its options in the displayed order and the period in which it can be answered.
struct Round {
    const Question* question = nullptr;
    std::string id;
    int number = 0;  // The first round is 1.
    std::vector<std::string> options;
    std::string polled;  // shown by the power-up "public poll"
    Millis opens = 0;
    Millis closes = 0;
    // "ad" or "survey"; empty for a normal round. An extra round is not scored, and has the same number as the round
    // before it.
    std::string extra;

    bool isExtra() const { return !extra.empty(); }
};

struct Answer {
    std::string text;
    bool right = false;
    Millis time = 0;
};

// The result of a game for one player.
struct Outcome {
    int place = 0;
    // Sent to the clients as `result_type`: "win", "draw", "runner_up", "second_runner_up", "yarvel", "left" or "lost".
    std::string type;
    std::int64_t coins = 0;
    int trophies = 0;
};

// The state of one player in one game.
struct Seat {
    enum class State { Playing, Late, Watching, Out, Left };

    Account* account = nullptr;
    State state = State::Playing;
    bool took_part = false;
    int letters = 0;
    int first_round = 1;
    int last_round = 0;
    int misses = 0;
    std::map<int, Answer> answers;  // by the number of the round
    bool may_answer_again = false;
    bool ran_out_of_power_ups = false;
    int energy = 0;
    std::int64_t ticket = 0;  // paid into the pot
    std::int64_t bid = 0;     // paid into the pot
    Outcome outcome;
    bool stays = false;

    // Determines when the player receives the next round result. Late means after the next question has been sent.
    // Twice means both on time and late.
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
    // These two functions count only the rounds up to `last_scored_round`.
    int rightAnswers() const;
    Millis thinkingTime() const;
};

}  // namespace practice
