#pragma once

#include <string>
#include <vector>

#include "practice/game_records.h"
#include "practice/house/accounts.h"
#include "practice/house/chance.h"
#include "practice/house/questions.h"

namespace practice {

// The opponents that are always there, and how they play. One robot may sit at several tables.
class Robots {
public:
    Robots(Accounts& accounts, Chance& chance, const Shape& shape);

    // Everybody's three friends: the first hosts the waiting party, the second the one that plays, the third is free.
    std::vector<Account*> friends() const;
    std::vector<Account*> strangers();  // the others, in a new order each time

    Millis thinkingTime();
    std::string answerTo(const Question& question);
    std::string emoticon();  // mostly none

private:
    Chance& chance_;
    const Shape& shape_;
    std::vector<Account*> all_;
};

}  // namespace practice
