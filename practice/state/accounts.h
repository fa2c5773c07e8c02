#pragma once

#include <map>
#include <string>
#include <string_view>

#include "practice/game_records.h"
#include "practice/state/account.h"
#include "practice/state/ledger.h"

namespace practice {

// The accounts of all people and robots. If there is a data folder, the accounts of people are saved there for the next
// run. Pointers to accounts remain valid.
class Accounts {
public:
    Accounts(const GameOptions& options, const Scheduler& scheduler, Ledger& ledger);

    Account* find(std::string_view id);
    Account* findByUserName(std::string_view user);
    Account& add(Account account);
    // Returns the account of a person, and creates it if it does not exist.
    Account& findOrCreate(const std::string& id);
    void resetAccount(Account& account);
    // Moves the coins, the items and the statistics of a guest account to a new account, and copies the name and the
    // photo. The new account also keeps the coins and items that it has gained since it was created. Resets the guest
    // account, except its name, its photo and its planned deletion.
    void migrateGuest(Account& guest, Account& new_account);
    std::map<std::string, Account, std::less<>>& all() { return accounts_; }

    void save();  // Does not write the file if nothing has changed since the last save.

private:
    void load();

    const GameOptions& options_;
    const Scheduler& scheduler_;
    Ledger& ledger_;
    const std::string file_path_;
    std::string saved_text_;
    std::map<std::string, Account, std::less<>> accounts_;
};

}  // namespace practice
