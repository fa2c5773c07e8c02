#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "controller/role.h"
#include "protocol/store/inventory.h"
#include "session/insistence.h"

struct PowerUPListStruct;

namespace roles {

class Wallet;

// The player's energy items and power-ups, and the timer that asks the server again when energy is due. Using something
// only tells the server, whose pushes change the amounts.
class Inventory : private Role {
public:
    Inventory(const Basics& basics, Wallet& wallet);

    void askForNextEnergy();
    std::int64_t nextEnergyRefill() const { return nextEnergyRefill_; }  // as the server said it last

    const std::vector<EnergyStruct>& getEnergyInventory() const { return energyInventory_; }
    const std::vector<PowerUpStruct>& getPowerUpInventory() const { return powerUpInventory_; }

    void useEnergy(const std::string& item);
    void notifyPowerUpUsed(const std::string& tableId, const std::string& powerUp);
    // For a player who is back at the table: tells it once more of the last use, if its stock shows that it has not
    // heard of that.
    void repeatUseIfMissed(const std::string& powerUp);
    // Answers an alert about a friend's gift of energy.
    void acceptSendEnergy(const std::string& action, const std::string& friendId, const std::string& energy,
                          const std::string& alertId);
    bool isAnswerToGiftOnTheWay(const std::string& alertId) const;

private:
    friend class SessionRelay;  // the session's news
    void onEnergyInventoryReceived(const EnergyInventoryStruct& push) { updateEnergyInventory(push.energies); }
    void onPowerUPInventoryReceived(const PowerUpInventoryStruct& push);  // also to the table, where they are used
    void onPowerUpListRecieved(const PowerUPListStruct&) {}

    friend class Configuring;  // the configuration names the energy items, too
    // The first list of a login says which kinds there are; later ones change amounts only.
    void updateEnergyInventory(const std::vector<EnergyStruct>& items);
    void updatePowerUpInventory(const std::vector<PowerUpStruct>& items);

    void OnEneryRefillReceived(const PeriodicEnergyRefill& refill);
    int stockAtTable(const std::string& powerUp) const;
    void showStockAtTable() const;

    Wallet& wallet_;
    std::vector<EnergyStruct> energyInventory_;
    std::vector<PowerUpStruct> powerUpInventory_;
    std::int64_t nextEnergyRefill_ = 0;
    engine::Ref<Insistence> refillRequest_;
    std::map<std::string, engine::Ref<Insistence>> answersToGifts_;  // by the alert's id
    std::map<std::string, int> leftAfterUse_;                        // by the power-up, until the table has answered
};

}  // namespace roles
