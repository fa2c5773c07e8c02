#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "practice/state/account.h"
#include "practice/state/question_pool.h"

// The data of a game.
namespace practice {

inline const std::string penalty_word = "YARVEL";

// A question that a table asks, with its options in the displayed order and the period in which it can be answered.
struct Round {
    const Question* question = nullptr;
    std::string id;
    int number = 0;  // The first round is 1.
    std::vector<std::string> options;
    std::string public_poll_answer;  // shown by the power-up "public poll"
    Millis opening_time = 0;
    Millis closing_time = 0;
    // "ad" or "survey"; empty for a normal round. An extra round is not scored, and has the same number as the round
    // before it.
    std::string extra_round_kind;

    bool isExtra() const { return !extra_round_kind.empty(); }
};

struct Answer {
    std::string text;
    bool is_right = false;
    Millis duration = 0;
};

// The result of a game for one player.
struct Outcome {
    int position = 0;
    // Sent to the clients as `result_type`, such as "win", "draw", "runner_up" or "left".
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
    int penalty_letter_count = 0;
    int first_scored_round = 1;
    int last_scored_round = 0;
    int consecutive_missed_questions = 0;
    std::map<int, Answer> answers;  // by the number of the round
    bool may_answer_again = false;
    bool ran_out_of_power_ups = false;
    int paid_energy = 0;
    std::int64_t paid_ticket_coins = 0;  // paid into the pot
    std::int64_t paid_bid_coins = 0;     // paid into the pot
    Outcome outcome;
    bool stays_for_next_game = false;
    // Used by tables that send questions in lists.
    std::size_t listed_round_count = 0;  // The client has all rounds up to this number. 0 means that it has no list.

    // Determines when the player receives the next round result. Late means after the next question has been asked.
    // Twice means both on time and late.
    enum class ResultDelivery { OnTime, Late, Twice };
    ResultDelivery next_result_delivery = ResultDelivery::OnTime;

    const std::string& id() const { return account->id; }
    bool isPerson() const { return !account->isRobot(); }
    bool isPlaying() const { return state == State::Playing; }
    bool isPresent() const { return state != State::Left; }
    std::string penaltyLetters() const { return penalty_word.substr(0, penalty_letter_count); }
    std::string stateName() const;

    const Answer* answerTo(const Round& round) const;
    bool needsToAnswer(const Round& round) const { return isPlaying() && !round.isExtra() && !answerTo(round); }
    std::string answerStatus(const Round& round) const;  // "true", "false" or "notanswered"
    // These two functions count only the rounds up to `last_scored_round`.
    int rightAnswerCount() const;
    Millis totalAnswerTime() const;
};

}  // namespace practice
