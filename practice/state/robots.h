#pragma once

#include <functional>
#include <string>
#include <vector>

#include "practice/game_records.h"
#include "practice/state/accounts.h"
#include "practice/state/question_pool.h"
#include "practice/state/random_source.h"

namespace practice {

// The robot players and their behaviour. A robot never sits at two tables at the same time.
class Robots {
public:
    Robots(Accounts& accounts, RandomSource& random, const GameplaySettings& settings);

    // Returns the three robots that the server lists as a person's friends. The first hosts a party that waits for
    // players, and the second hosts a party whose game is already running. The third hosts no party, so it can accept
    // invitations.
    std::vector<Account*> friends() const;
    // Returns a robot that has no seat and is nobody's friend. Creates a new one if all of them are playing.
    Account& findOrCreateIdleRobot();
    std::function<bool(const Account&)> is_seated;  // set by TableRegistry

    Millis randomAnswerTime();
    std::string chooseAnswer(const Question& question);
    std::string randomEmoticon();  // In most cases the text is empty.

private:
    Account& addRobot();

    Accounts& accounts_;
    RandomSource& random_;
    const GameplaySettings& settings_;
    std::vector<Account*> robots_;
};

}  // namespace practice
