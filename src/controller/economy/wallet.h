#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "controller/role.h"

struct YarvelPlayerUpdateMoneyStruct;

// An entry of the table of levels as the server would send it, and the two numbers that are kept of it.
using YarvelLevelStruct = std::array<std::string, 6>;
struct YarvelLevel {
    int first = 0;
    int second = 0;
};

namespace roles {

// What the player has: chips, level, experience, energy and trophies. The server does the sums; the values are kept as
// the texts it sends, and the lobby is told of changes.
class Wallet : private Role {
public:
    explicit Wallet(const Basics& basics);

    void OnPlayerUpdateMoneyReceived(const YarvelPlayerUpdateMoneyStruct& owned);

    // Of money, experience and energy, what is below 1 or no number becomes "0".
    void setMoney(const std::string& money);
    void setMyLevel(const std::string& level);  // congratulates on a higher one
    void setMyXP(const std::string& xp);
    void setMyEnergy(const std::string& energy);
    void setMyTrophies(const std::string& trophies) { myTrophies_ = trophies; }

    const std::string& getMoney() const { return money_; }
    std::int64_t getMoneyInInt() const;
    std::string getMoneyInFormat() const;  // "1.5 Lakh"
    const std::string& getMyLevel() const { return myLevel_; }
    const std::string& getMyXP() const { return myXP_; }
    const std::string& getMyEnergy() const { return myEnergy_; }
    const std::string& getMyTrophies() const { return myTrophies_; }
    bool hasUnlimitedEnergy() const { return !unlimitedEnergy_.empty() && unlimitedEnergy_ != "false"; }
    const std::string& unlimitedEnergy() const { return unlimitedEnergy_; }  // in the server's words

    // Nothing asks for these. Amounts are written for the screen by GameHelper.
    static std::string getChipsInShortFormat(std::int64_t amount);  // the digits alone
    static std::string getChipsInFormat(std::int64_t) { return {}; }
    void OnGetYarvelLevelsListSuccess(const std::vector<YarvelLevelStruct>& levels);
    void OnGetYarvelLevelsListError(const std::string&) {}
    const std::vector<YarvelLevel>& levelsList() const { return levelsList_; }

private:
    std::string money_ = "0";
    std::string myLevel_ = "0";  // until the first update of a login
    std::string myXP_ = "0";
    std::string myEnergy_ = "0";
    std::string myTrophies_ = "0";
    std::string unlimitedEnergy_ = "false";
    std::vector<YarvelLevel> levelsList_;
};

}  // namespace roles
