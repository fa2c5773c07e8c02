#pragma once

#include <functional>
#include <string>
#include <vector>

#include "practice/game_records.h"
#include "practice/house/accounts.h"
#include "practice/house/chance.h"
#include "practice/house/questions.h"

namespace practice {

// The opponents that are always there, and how they play. Each sits at one table at a time.
class Robots {
public:
    Robots(Accounts& accounts, Chance& chance, const Shape& shape);

    // Everybody's three friends: the first hosts the waiting party, the second the one that plays, the third is free.
    std::vector<Account*> friends() const;
    // One of the others who sits nowhere. A new one comes when all of them play.
    Account& stranger();
    std::function<bool(const Account&)> is_seated;  // the hall knows

    Millis thinkingTime();
    std::string answerTo(const Question& question);
    std::string emoticon();  // mostly none

private:
    Account& bring();

    Accounts& accounts_;
    Chance& chance_;
    const Shape& shape_;
    std::vector<Account*> all_;
};

}  // namespace practice
