#pragma once

#include <map>
#include <string>
#include <string_view>

#include "practice/game_records.h"
#include "practice/house/account.h"
#include "practice/house/ledger.h"

namespace practice {

// The accounts of all people and robots. The accounts of people are saved in a file for the next run. Pointers to
// accounts remain valid.
class Accounts {
public:
    Accounts(const GameOptions& options, const Agenda& agenda, Ledger& ledger);

    Account* find(std::string_view id);
    Account* findUser(std::string_view user);
    Account& add(Account account);
    // Returns the account of a person, and creates it at the first login.
    Account& open(const std::string& id);
    void startAfresh(Account& account);
    // Moves everything from a guest account to a new account, which also keeps what it has gained since it was created.
    // Then resets the guest account, which keeps only its name and photo.
    void handOver(Account& giver, Account& heir);
    std::map<std::string, Account, std::less<>>& all() { return accounts_; }

    void save();  // Writes the file only if something has changed.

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
