#pragma once

#include <map>
#include <string>
#include <string_view>

#include "practice/game_records.h"
#include "practice/house/account.h"
#include "practice/house/ledger.h"

namespace practice {

// Everybody's accounts, and the file in which those of people wait for the next run. An account never moves in memory.
class Accounts {
public:
    Accounts(const GameOptions& options, const Agenda& agenda, Ledger& ledger);

    Account* find(std::string_view id);
    Account* findUser(std::string_view user);
    Account& add(Account account);
    Account& open(const std::string& id);  // a person's; a new one at the first visit
    void startAfresh(Account& account);
    // The heir gets the giver's name and picture, and the giver's belongings in place of the own welcome gift. The
    // giver keeps name and picture, and starts afresh.
    void handOver(Account& giver, Account& heir);
    std::map<std::string, Account, std::less<>>& all() { return accounts_; }

    void save();  // if anything has changed

private:
    void load();

    const GameOptions& options_;
    const Agenda& agenda_;
    Ledger& ledger_;
    const std::string file_;
    std::string saved_;
    std::map<std::string, Account, std::less<>> accounts_;
};

}  // namespace practice
