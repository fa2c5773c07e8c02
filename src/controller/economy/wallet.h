#pragma once

#include <cstdint>
#include <string>

#include "controller/base/signal.h"
#include "controller/economy/balance.h"
#include "controller/role.h"

struct YarvelPlayerUpdateMoneyStruct;

// The causes of pending changes. The game shows such a change of the player's money or energy before the server has
// made it.
namespace change_cause {
// Coins that the player has bid. The change is pending until the table collects the bids.
inline constexpr char kBids[] = "bids";
// The price of the ticket. The change is pending until the table collects the price.
inline constexpr char kTicket[] = "ticket";
// The energy that a game costs. The change is pending until the request for a seat has ended.
inline constexpr char kJoin[] = "join";
inline std::string changeCauseForClaim(const std::string& achievementId) { return "claim " + achievementId; }
}  // namespace change_cause

namespace roles {

// Stores the player's chips, level, experience, energy and trophies. Only the server sets these values. When the game
// shows a change of an amount before the server has made it, this is a pending change.
class Wallet : private Role {
public:
    explicit Wallet(const CommonRoles& commonRoles);

    Signal SignalAmountsReceived;  // emitted after the values of a YarvelPlayerUpdateMoneyStruct have been applied

    // These change the displayed amount before the server does. A negative amount is taken from the player. A new
    // change replaces the earlier one with the same cause.
    void addPendingMoney(const std::string& cause, std::int64_t amount);
    void addPendingEnergy(const std::string& cause, std::int64_t amount);
    void confirmPendingChange(const std::string& cause);  // called when the server has made the change
    void cancelPendingChange(const std::string& cause);   // removes the change, unless the server has confirmed it

    // The amounts of money and energy include the pending changes.
    std::int64_t getMoneyInInt() const { return moneyBalance_.displayedAmount(); }
    std::string getMoneyInFormat() const;  // for example "1.5 Lakh"
    std::string getMyEnergy() const { return std::to_string(energyBalance_.displayedAmount()); }
    bool hasEnergyForPublicGame() const;
    const std::string& getMyTrophies() const { return myTrophies_; }
    bool hasUnlimitedEnergy() const {
        return !unlimitedEnergyFromServer_.empty() && unlimitedEnergyFromServer_ != "false";
    }
    const std::string& unlimitedEnergy() const { return unlimitedEnergyFromServer_; }  // as the server has sent it

private:
    friend class SessionRelay;  // calls the private event handlers
    void OnPlayerUpdateMoneyReceived(const YarvelPlayerUpdateMoneyStruct& update);

    friend class TableEvents;
    friend class Questions;
    friend class Inventory;
    // These set the amount that the server has sent. Text that is not a number counts as 0. An empty text means that
    // the server has not sent the amount, and changes nothing.
    void setMoney(const std::string& money);
    void setMyEnergy(const std::string& energy);
    // Called when the table has collected the player's ticket and bids. `remainingMoney` is "" if the table has not
    // sent the amount.
    void OnStakesCollected(const std::string& remainingMoney);

    void setMyLevel(const std::string& level);  // may congratulate the player on a higher level
    void setMyXP(const std::string& xp);
    void setMyTrophies(const std::string& trophies) { myTrophies_ = trophies; }

    Balance moneyBalance_;
    Balance energyBalance_;
    std::string myLevel_ = "0";  // "0" until the first update of a login
    std::string myXP_ = "0";
    std::string myTrophies_ = "0";
    std::string unlimitedEnergyFromServer_ = "false";

public:  // The rest of this class is unused so far, but kept for later features. Only tests call these functions.
    std::string getMoney() const { return std::to_string(getMoneyInInt()); }
    const std::string& getMyLevel() const { return myLevel_; }
    const std::string& getMyXP() const { return myXP_; }
};

}  // namespace roles
