#pragma once

#include <cstdint>
#include <string>

#include "controller/economy/balance.h"
#include "controller/role.h"

struct YarvelPlayerUpdateMoneyStruct;

// Why the game runs ahead of the server's figures.
namespace advance_cause {
inline constexpr char kBids[] = "bids";      // those of the page, until the table has collected them
inline constexpr char kTicket[] = "ticket";  // as the bids
inline constexpr char kJoin[] = "join";      // the energy of a game, on the way to its table
inline std::string claimOf(const std::string& achievementId) { return "claim " + achievementId; }
}  // namespace advance_cause

namespace roles {

// What the player has: chips, level, experience, energy and trophies. The server does the sums, and alone sets the
// figures; what a screen takes or gives before the server has done so, it states as an advance. The screen is
// told of changes.
class Wallet : private Role {
public:
    explicit Wallet(const Basics& basics);

    // Below 0 for what is taken. Each takes the place of the earlier one with its cause.
    void advanceMoney(const std::string& cause, std::int64_t amount);
    void advanceEnergy(const std::string& cause, std::int64_t amount);
    void settle(const std::string& cause);    // the server has done it
    void withdraw(const std::string& cause);  // nothing has come of it

    // The figures with their advances.
    std::string getMoney() const { return std::to_string(getMoneyInInt()); }
    std::int64_t getMoneyInInt() const { return money_.shown(); }
    std::string getMoneyInFormat() const;  // "1.5 Lakh"
    const std::string& getMyLevel() const { return myLevel_; }
    const std::string& getMyXP() const { return myXP_; }
    std::string getMyEnergy() const { return std::to_string(energy_.shown()); }
    bool hasEnergyForPublic() const;  // for a game at a public table
    const std::string& getMyTrophies() const { return myTrophies_; }
    bool hasUnlimitedEnergy() const { return !unlimitedEnergy_.empty() && unlimitedEnergy_ != "false"; }
    const std::string& unlimitedEnergy() const { return unlimitedEnergy_; }  // in the server's words

private:
    friend class SessionRelay;  // the session's news
    void OnPlayerUpdateMoneyReceived(const YarvelPlayerUpdateMoneyStruct& owned);

    friend class TableEvents;
    friend class Inventory;
    // The server's figures. What is no number counts as 0; "" changes nothing.
    void setMoney(const std::string& money);
    void setMyEnergy(const std::string& energy);
    // The table has taken the player's ticket and bids; `money` is "" when it does not say what is left.
    void OnStakesCollected(const std::string& money);

    void setMyLevel(const std::string& level);  // congratulates on a higher one
    void setMyXP(const std::string& xp);
    void setMyTrophies(const std::string& trophies) { myTrophies_ = trophies; }

    Balance money_;
    Balance energy_;
    std::string myLevel_ = "0";  // until the first update of a login
    std::string myXP_ = "0";
    std::string myTrophies_ = "0";
    std::string unlimitedEnergy_ = "false";
};

}  // namespace roles
