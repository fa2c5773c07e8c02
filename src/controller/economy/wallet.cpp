#include "controller/economy/wallet.h"

#include "controller/role_includes.h"
#include "platform/device/game_helper.h"
#include "platform/text/read_number.h"
#include "protocol/store/inventory.h"
#include "sdk/analytics_handler.h"

using quobi::readInt64;

namespace roles {
namespace {

// Does nothing if the text is empty, because then the server has not sent this amount.
void applyServerAmount(Balance& balance, const std::string& amount) {
    if (!amount.empty()) balance.setServerAmount(readInt64(amount));
}

}  // namespace

Wallet::Wallet(const CommonRoles& commonRoles) : Role(commonRoles) {
    me_.SignalLoggedOut.connect([this] {
        myLevel_ = "0";
        // Removes the changes, because their requests may get no reply. Keeps the bids, because the bidding page shows
        // them until the player returns to the table or the table closes.
        moneyBalance_.cancelPendingChangesExcept(change_cause::kBids);
        energyBalance_.cancelPendingChange(change_cause::kJoin);
    });
    me_.SignalAccountChanged.connect([this] {
        moneyBalance_ = energyBalance_ = {};
        myXP_ = myTrophies_ = "0";
        unlimitedEnergyFromServer_ = "false";
        screen_.updateChips();
    });
    table_.SignalSeatRequestEnded.connect([this] { cancelPendingChange(change_cause::kJoin); });
}

void Wallet::OnPlayerUpdateMoneyReceived(const YarvelPlayerUpdateMoneyStruct& update) {
    if (!update.message.empty()) {
        popUpQueue_.openWhenPlayerIsFree(update.message,
                                         [this, text = update.message] { dialogs_.showOkMessage(text); });
    }
    unlimitedEnergyFromServer_ = update.has_unlimited_energy;
    applyServerAmount(moneyBalance_, update.money);
    applyServerAmount(energyBalance_, update.energy);
    if (!update.level.empty()) setMyLevel(update.level);
    if (!update.xp.empty()) setMyXP(update.xp);
    if (!update.trophy.empty()) setMyTrophies(update.trophy);
    screen_.updateChips();
    SignalAmountsReceived();
}

void Wallet::setMoney(const std::string& money) {
    applyServerAmount(moneyBalance_, money);
    screen_.updateChips();
}

void Wallet::setMyEnergy(const std::string& energy) {
    applyServerAmount(energyBalance_, energy);
    screen_.updateChips();
}

void Wallet::OnStakesCollected(const std::string& remainingMoney) {
    moneyBalance_.confirmPendingChange(change_cause::kBids);
    moneyBalance_.confirmPendingChange(change_cause::kTicket);
    setMoney(remainingMoney);
}

void Wallet::addPendingMoney(const std::string& cause, std::int64_t amount) {
    moneyBalance_.addPendingChange(cause, amount);
    screen_.updateChips();
}

void Wallet::addPendingEnergy(const std::string& cause, std::int64_t amount) {
    energyBalance_.addPendingChange(cause, amount);
    screen_.updateChips();
}

void Wallet::confirmPendingChange(const std::string& cause) {
    moneyBalance_.confirmPendingChange(cause);
    energyBalance_.confirmPendingChange(cause);
    screen_.updateChips();  // confirming a change can remove it, and the displayed amount then changes
}

void Wallet::cancelPendingChange(const std::string& cause) {
    moneyBalance_.cancelPendingChange(cause);
    energyBalance_.cancelPendingChange(cause);
    screen_.updateChips();
}

void Wallet::setMyXP(const std::string& xp) { myXP_ = readInt64(xp) < 1 ? "0" : xp; }

void Wallet::setMyLevel(const std::string& level) {
    const std::int64_t before = readInt64(myLevel_);
    const std::int64_t now = readInt64(level);
    // While a guest's account is merged into this one, the new level may be the guest's. So this does not congratulate
    // the player.
    if (before > 0 && before < now && !me_.isGuestMigrationPending()) {
        popUpQueue_.openAfterGame("level " + level, [this, level, now] {
            if (readInt64(myLevel_) > now) return;  // the player has reached an even higher level
            dialogs_.showMessageDialogWithTimeout(POPUP_TYPE::ShortNotice,
                                                  "Congratulations, you have levelled up to Level " + level, 3);
        });
    }
    myLevel_ = now == 0 ? "0" : level;
    quobi::AnalyticsHandler::getInstance()->setUserLevel(level);
}

bool Wallet::hasEnergyForPublicGame() const {
    return hasUnlimitedEnergy() || energyBalance_.displayedAmount() >= config_.getEnergyForPublic();
}

std::string Wallet::getMoneyInFormat() const {
    const std::int64_t money = getMoneyInInt();
    return money == 0 ? "0" : GameHelper::getInstance()->getChipsInShortFormat(money);
}

}  // namespace roles
