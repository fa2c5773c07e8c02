#pragma once

#include <functional>
#include <string>
#include <vector>

#include "practice/game_records.h"
#include "practice/house/accounts.h"
#include "practice/house/chance.h"
#include "practice/house/questions.h"

namespace practice {

// The robot players and their behaviour. A robot never sits at two tables at the same time.
class Robots {
public:
    Robots(Accounts& accounts, Chance& chance, const Shape& shape);

    // Returns the three robots that are everybody's friends. The first hosts a party that waits for players, and the
    // second hosts a party whose game is already running. The third hosts no party, so it can accept invitations.
    std::vector<Account*> friends() const;
    // Returns a robot that has no seat and is nobody's friend. Creates a new one if all of them are playing.
    Account& stranger();
    std::function<bool(const Account&)> is_seated;  // set by TableRegistry

    Millis thinkingTime();
    std::string answerTo(const Question& question);
    std::string emoticon();  // In most cases the text is empty.

private:
    Account& bring();

    Accounts& accounts_;
    Chance& chance_;
    const Shape& shape_;
    std::vector<Account*> all_;
};

}  // namespace practice
