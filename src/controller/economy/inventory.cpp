#include "controller/economy/inventory.h"

#include <algorithm>
#include <utility>

#include "controller/economy/wallet.h"
#include "controller/role_includes.h"
#include "platform/log.h"
#include "platform/text/read_number.h"
#include "protocol/store/inventory_requests.h"
#include "session/friend.h"
#include "table/yarvel_game.h"

namespace roles {
namespace {

constexpr int kMaxSecondsToRetry = 60;

void logEnergyUse(const char* step) { quobi::Log::getInstance()->writeLog(quobi::Log::Debug, "Inventory", "%s", step); }

// Reads `utc_next_etime`, which is either a time or the number of seconds until the refill. Returns a time.
std::int64_t readRefillTime(const std::string& text, std::int64_t now) {
    constexpr std::int64_t kEarliestTime = 1'000'000'000;  // smaller values are numbers of seconds
    const std::int64_t value = quobi::readInt64(text);
    return value < kEarliestTime ? now + value : value;
}

template <class Item>
void mergeInventory(std::vector<Item>& items, const std::vector<Item>& updates) {
    if (items.empty()) {
        items = updates;
        return;
    }
    for (const Item& item : updates) {
        const auto known = std::ranges::find(items, item.name, &Item::name);
        if (known != items.end() && !item.amount.empty()) known->amount = item.amount;
    }
}

// Updates the store only while it is open, because a hidden store reads the inventory when it opens again.
void refreshStoreIfOpen(const Panels& panels, PanelKind kind) {
    if (auto* store = panels.findOpenPanel<InventoryStorePanel>(kind)) store->showInventory();
}

}  // namespace

Inventory::Inventory(const CommonRoles& commonRoles, Wallet& wallet) : Role(commonRoles), wallet_(wallet) {
    me_.SignalLoggedOut.connect([this] {
        energyInventory_.clear();
        powerUpInventory_.clear();
    });
    // While the energy is full, there is no timer for the next refill. So this asks for the time of the refill when the
    // player has spent energy, or when unlimited energy has ended.
    wallet_.SignalAmountsReceived.connect([this] {
        const bool wasFull = std::exchange(isEnergyFull_, isFull(wallet_.getMyEnergy()));
        if (wasFull && !isEnergyFull_) askForNextEnergy();
    });
}

void Inventory::askForNextEnergy() {
    energyRefillRequest_ = RequestUntilAccepted<game_tasks::PeriodicEnergyNotifierTask>(
        [](auto& task, const buzz::Jid& gameServer) { task.PeriodicEnergyNotifier(gameServer); },
        [this](bool ok, const PeriodicEnergyRefill& refill) {
            if (ok) OnEneryRefillReceived(refill);
            return ok;
        });
}

bool Inventory::isFull(const std::string& energy) const {
    const int capacity = config_.getEnergyCapacity();  // 0 until the configuration has arrived
    return wallet_.hasUnlimitedEnergy() || (capacity > 0 && quobi::readNumber(energy) >= capacity);
}

void Inventory::OnEneryRefillReceived(const PeriodicEnergyRefill& refill) {
    isEnergyFull_ = isFull(refill.energy);
    int seconds = quobi::readNumber(refill.next_etime);
    // The server may have rounded the time down to 0 just before it adds the next unit. If it continues to send 0, the
    // game asks less and less often, because the server may not add any energy.
    const bool isDue = !isEnergyFull_ && !refill.next_etime.empty() && seconds < 1;
    if (isDue) seconds = secondsToRetry_;
    secondsToRetry_ = isDue ? std::min(2 * secondsToRetry_, kMaxSecondsToRetry) : 1;
    if (seconds >= 1) timers_.runAfter("refill", static_cast<float>(seconds), [this] { askForNextEnergy(); });
    wallet_.setMyEnergy(refill.energy);
    nextEnergyRefillUtcSeconds_ = readRefillTime(refill.utc_next_etime, config_.serverTimeSeconds());
    if (auto* store = panels_.findPanel<EnergyStorePanel>(PanelKind::EnergyStore)) {
        store->setRemainingTime(nextEnergyRefillUtcSeconds_);
    }
}

void Inventory::updateEnergyInventory(const std::vector<EnergyStruct>& items) {
    mergeInventory(energyInventory_, items);
    refreshStoreIfOpen(panels_, PanelKind::EnergyStore);
}

void Inventory::updatePowerUpInventory(const std::vector<PowerUpStruct>& items) {
    mergeInventory(powerUpInventory_, items);
    refreshStoreIfOpen(panels_, PanelKind::PowerUpStore);
}

void Inventory::onPowerUPInventoryReceived(const PowerUpInventoryStruct& push) {
    updatePowerUpInventory(push.powerups);
    for (const PowerUpStruct& item : push.powerups) {
        if (!item.amount.empty()) table_.setCountValuesForPowerUP(item.name, quobi::readNumber(item.amount));
    }
    refreshPowerUpsInPlayScene();
}

void Inventory::refreshPowerUpsInPlayScene() const {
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
            if (!ok) refreshStoreIfOpen(panels_, PanelKind::EnergyStore);
        });
}

void Inventory::notifyPowerUpUsed(const std::string& tableId, const std::string& powerUp) {
    if (!table_.currentGame()) return;
    unconfirmedPowerUpCounts_[powerUp] = powerUpCountAtTable(powerUp);
    request<game_tasks::PowerUpUsedNotifierTask>(
        [=](auto& task) { task.notifyPowerUpUsed(buzz::Jid(tableId), powerUp); },
        [this, tableId, powerUp](bool ok, const auto&) {
            const auto left = unconfirmedPowerUpCounts_.extract(powerUp);
            if (ok || !left || !table_.isCurrentTable(tableId)) return;
            // If the count has changed since the power-up was used, the server has already sent the correct count.
            // Otherwise, gives the power-up back.
            if (powerUpCountAtTable(powerUp) != left.mapped()) return;
            table_.setCountValuesForPowerUP(powerUp, left.mapped() + 1);
            refreshPowerUpsInPlayScene();
        });
}

void Inventory::resendMissedPowerUpUse(const std::string& powerUpId) {
    const auto use = unconfirmedPowerUpCounts_.find(powerUpId);
    if (use == unconfirmedPowerUpCounts_.end() || powerUpCountAtTable(powerUpId) <= use->second) return;
    table_.setCountValuesForPowerUP(powerUpId, use->second);
    notifyPowerUpUsed(table_.currentTableId(), powerUpId);
}

int Inventory::powerUpCountAtTable(const std::string& powerUpId) const {
    const std::vector<PowerUPStruct>& stock = table_.currentGame()->powerUps();
    const auto known = std::ranges::find(stock, powerUpId, &PowerUPStruct::id);
    return known == stock.end() ? 0 : known->count;
}

void Inventory::acceptSendEnergy(const std::string& action, const std::string& friendId, const std::string& energy,
                                 const std::string& alertId) {
    if (!me_.getMineInfo()) return;
    const std::string ownPicture = me_.getMineInfo()->getImageLink();
    // Repeats the request if it fails. The player cannot answer again, because the alert has been removed from the
    // inbox.
    giftRepliesByAlertId_[alertId] = RequestWithRetryLimit<game_tasks::AcceptSendEnergyTask>(
        [=](auto& task, const buzz::Jid& gameServer) {
            task.acceptSendEnergy(gameServer, action, friendId, ownPicture, energy, alertId);
        },
        [](bool, const auto&) {});
}

bool Inventory::isGiftReplyPending(const std::string& alertId) const {
    const auto answer = giftRepliesByAlertId_.find(alertId);
    return answer != giftRepliesByAlertId_.end() && !answer->second->IsFinished();
}

}  // namespace roles
