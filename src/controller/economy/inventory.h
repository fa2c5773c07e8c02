#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "controller/role.h"
#include "protocol/store/inventory.h"
#include "session/persistent_request.h"

struct PowerUPListStruct;

namespace roles {

class Wallet;

// Stores the player's energy items and power-ups, and requests new energy from the server when the next refill is due.
// Using an item notifies the server. The amounts change when the server sends the new ones.
class Inventory : private Role {
public:
    Inventory(const CommonRoles& commonRoles, Wallet& wallet);

    void askForNextEnergy();
    std::int64_t nextEnergyRefill() const { return nextEnergyRefillUtcSeconds_; }  // server time, in seconds since 1970

    const std::vector<EnergyStruct>& getEnergyInventory() const { return energyInventory_; }
    const std::vector<PowerUpStruct>& getPowerUpInventory() const { return powerUpInventory_; }

    void useEnergy(const std::string& item);
    void notifyPowerUpUsed(const std::string& tableId, const std::string& powerUp);
    // Called when the player returns to the table. If the table has not counted the last use of the power-up, notifies
    // the table again.
    void resendMissedPowerUpUse(const std::string& powerUpId);
    // Answers an alert in which a friend sends energy or asks for it.
    void acceptSendEnergy(const std::string& action, const std::string& friendId, const std::string& energy,
                          const std::string& alertId);
    bool isGiftReplyPending(const std::string& alertId) const;

private:
    friend class SessionRelay;  // calls the private event handlers
    void onEnergyInventoryReceived(const EnergyInventoryStruct& push) { updateEnergyInventory(push.energies); }
    void onPowerUPInventoryReceived(const PowerUpInventoryStruct& push);  // also updates the counts at the table
    void onPowerUpListRecieved(const PowerUPListStruct&) {}               // ignores the received list

    friend class ConfigLoader;  // passes the energy items that the configuration names
    // The first list of a login defines the items. Later lists only change their amounts.
    void updateEnergyInventory(const std::vector<EnergyStruct>& items);
    void updatePowerUpInventory(const std::vector<PowerUpStruct>& items);

    void OnEneryRefillReceived(const PeriodicEnergyRefill& refill);
    bool isFull(const std::string& energy) const;  // unlimited energy always counts as full
    int powerUpCountAtTable(const std::string& powerUpId) const;
    void refreshPowerUpsInPlayScene() const;

    Wallet& wallet_;
    std::vector<EnergyStruct> energyInventory_;
    std::vector<PowerUpStruct> powerUpInventory_;
    std::int64_t nextEnergyRefillUtcSeconds_ = 0;
    bool isEnergyFull_ = false;  // according to the server's last message about the energy
    int secondsToRetry_ = 1;     // if the server has not yet added the energy that is due
    engine::Ref<PersistentRequest> energyRefillRequest_;
    std::map<std::string, engine::Ref<PersistentRequest>> giftRepliesByAlertId_;
    // How many of each power-up were left after its last use. An entry is removed when the table replies.
    std::map<std::string, int> unconfirmedPowerUpCounts_;
};

}  // namespace roles
