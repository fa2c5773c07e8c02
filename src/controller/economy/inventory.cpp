#include "controller/economy/inventory.h"

#include <algorithm>

#include "controller/economy/wallet.h"
#include "controller/role_body.h"
#include "platform/log.h"
#include "platform/text/read_number.h"
#include "protocol/store/inventory_requests.h"
#include "session/friend.h"
#include "table/yarvel_game.h"

namespace roles {
namespace {

void logEnergyUse(const char* step) { quobi::Log::getInstance()->writeLog(quobi::Log::Debug, "Inventory", "%s", step); }

template <class Item>
void mergeInventory(std::vector<Item>& kept, const std::vector<Item>& news) {
    if (kept.empty()) {
        kept = news;
        return;
    }
    for (const Item& item : news) {
        const auto known = std::ranges::find(kept, item.name, &Item::name);
        if (known != kept.end() && !item.amount.empty()) known->amount = item.amount;
    }
}

// Updates the store only while it is open, because a hidden store reads the inventory when it opens again.
void renewIfOpen(const Panels& panels, PanelKind kind) {
    if (auto* store = panels.findOpenPanel<InventoryStorePanel>(kind)) store->showInventory();
}

}  // namespace

Inventory::Inventory(const Basics& basics, Wallet& wallet) : Role(basics), wallet_(wallet) {
    me_.SignalLoggedOut.connect([this] {
        energyInventory_.clear();
        powerUpInventory_.clear();
    });
}

void Inventory::askForNextEnergy() {
    refillRequest_ = Insist<game_tasks::PeriodicEnergyNotifierTask>(
        [](auto& task, const buzz::Jid& gameServer) { task.PeriodicEnergyNotifier(gameServer); },
        [this](bool ok, const PeriodicEnergyRefill& refill) {
            if (ok) OnEneryRefillReceived(refill);
            return ok;
        });
}

void Inventory::OnEneryRefillReceived(const PeriodicEnergyRefill& refill) {
    if (const int seconds = quobi::readNumber(refill.next_etime); seconds >= 1) {
        timers_.once("refill", static_cast<float>(seconds), [this] { askForNextEnergy(); });
    }
    wallet_.setMyEnergy(refill.energy);
    nextEnergyRefill_ = quobi::readLongNumber(refill.utc_next_etime);
    if (auto* store = panels_.findPanel<EnergyStorePanel>(PanelKind::EnergyStore)) {
        store->setRemainingTime(nextEnergyRefill_);
    }
}

void Inventory::updateEnergyInventory(const std::vector<EnergyStruct>& items) {
    mergeInventory(energyInventory_, items);
    renewIfOpen(panels_, PanelKind::EnergyStore);
}

void Inventory::updatePowerUpInventory(const std::vector<PowerUpStruct>& items) {
    mergeInventory(powerUpInventory_, items);
    renewIfOpen(panels_, PanelKind::PowerUpStore);
}

void Inventory::onPowerUPInventoryReceived(const PowerUpInventoryStruct& push) {
    updatePowerUpInventory(push.powerups);
    for (const PowerUpStruct& item : push.powerups) {
        if (!item.amount.empty()) table_.setCountValuesForPowerUP(item.name, quobi::readNumber(item.amount));
    }
    showStockAtTable();
}

void Inventory::showStockAtTable() const {
    if (auto* play = screen_.runningPlay()) play->createElementsIfMissing();
}

void Inventory::useEnergy(const std::string& item) {
    request<game_tasks::EnergyUseNotifierTask>(
        [item](auto& task, const buzz::Jid& gameServer) {
            task.UseEnergy(gameServer, item);
            logEnergyUse("use energy packet notifier packet sent");
        },
        [this](bool ok, const EnergyUseStruct&) {
            logEnergyUse(ok ? "use energy packet notifier success received"
                            : "use energy packet notifier faliure received");
            // The store has already reduced the displayed count, so a failure must restore it.
            if (!ok) renewIfOpen(panels_, PanelKind::EnergyStore);
        });
}

void Inventory::notifyPowerUpUsed(const std::string& tableId, const std::string& powerUp) {
    if (!table_.currentGame()) return;
    leftAfterUse_[powerUp] = stockAtTable(powerUp);
    request<game_tasks::PowerUpUsedNotifierTask>(
        [=](auto& task) { task.notifyPowerUpUsed(buzz::Jid(tableId), powerUp); },
        [this, tableId, powerUp](bool ok, const auto&) {
            const auto left = leftAfterUse_.extract(powerUp);
            if (ok || !left || !table_.isCurrentTable(tableId)) return;
            // If the count has changed since the power-up was used, the server has already sent the correct count.
            // Otherwise, gives the power-up back.
            if (stockAtTable(powerUp) != left.mapped()) return;
            table_.setCountValuesForPowerUP(powerUp, left.mapped() + 1);
            showStockAtTable();
        });
}

void Inventory::repeatUseIfMissed(const std::string& powerUp) {
    const auto use = leftAfterUse_.find(powerUp);
    if (use == leftAfterUse_.end() || stockAtTable(powerUp) <= use->second) return;
    table_.setCountValuesForPowerUP(powerUp, use->second);
    notifyPowerUpUsed(table_.currentTableId(), powerUp);
}

int Inventory::stockAtTable(const std::string& powerUp) const {
    const std::vector<PowerUPStruct>& stock = table_.currentGame()->powerUps();
    const auto known = std::ranges::find(stock, powerUp, &PowerUPStruct::id);
    return known == stock.end() ? 0 : known->count;
}

void Inventory::acceptSendEnergy(const std::string& action, const std::string& friendId, const std::string& energy,
                                 const std::string& alertId) {
    if (!me_.getMineInfo()) return;
    const std::string ownPicture = me_.getMineInfo()->getImageLink();
    // Repeats the request if it fails. The player cannot answer again, because the alert has been removed from the
    // inbox.
    answersToGifts_[alertId] = InsistForMinutes<game_tasks::AcceptSendEnergyTask>(
        [=](auto& task, const buzz::Jid& gameServer) {
            task.acceptSendEnergy(gameServer, action, friendId, ownPicture, energy, alertId);
        },
        [](bool, const auto&) {});
}

bool Inventory::isAnswerToGiftOnTheWay(const std::string& alertId) const {
    const auto answer = answersToGifts_.find(alertId);
    return answer != answersToGifts_.end() && !answer->second->IsOver();
}

}  // namespace roles
