#pragma once

#include <cstdint>
#include <string>

#include "controller/role.h"

struct YarvelPlayerUpdateMoneyStruct;

namespace roles {

// What the player has: chips, level, experience, energy and trophies. The server does the sums; the values are kept as
// the texts it sends, and the lobby is told of changes.
class Wallet : private Role {
public:
    explicit Wallet(const Basics& basics);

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

private:
    friend class SessionRelay;  // the session's news
    void OnPlayerUpdateMoneyReceived(const YarvelPlayerUpdateMoneyStruct& owned);

    std::string money_ = "0";
    std::string myLevel_ = "0";  // until the first update of a login
    std::string myXP_ = "0";
    std::string myEnergy_ = "0";
    std::string myTrophies_ = "0";
    std::string unlimitedEnergy_ = "false";
};

}  // namespace roles
