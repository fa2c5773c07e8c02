#include "controller/economy/wallet.h"

#include "controller/role_body.h"
#include "platform/device/game_helper.h"
#include "platform/text/read_number.h"
#include "protocol/store/inventory.h"
#include "sdk/analytics_handler.h"

using quobi::readLongNumber;

namespace roles {

Wallet::Wallet(const Basics& basics) : Role(basics) {
    me_.SignalLoggedOut.connect([this] {
        myLevel_ = "0";
        // No request will be answered any more. The bids lie on their page until the table is back or gone.
        money_.withdrawAllBut(advance_cause::kBids);
        energy_.withdraw(advance_cause::kJoin);
    });
    me_.SignalAccountChanged.connect([this] {
        money_ = energy_ = {};
        screen_.updateChips();
    });
    table_.SignalWayEnded.connect([this] { withdraw(advance_cause::kJoin); });
}

void Wallet::OnPlayerUpdateMoneyReceived(const YarvelPlayerUpdateMoneyStruct& owned) {
    if (!owned.message.empty()) dialogs_.acknowledge(owned.message);
    unlimitedEnergy_ = owned.has_unlimited_energy;
    money_.setFigure(readLongNumber(owned.money));
    energy_.setFigure(readLongNumber(owned.energy));
    setMyLevel(owned.level);
    setMyXP(owned.xp);
    setMyTrophies(owned.trophy);
    screen_.updateChips();
}

void Wallet::setMoney(const std::string& money) {
    money_.setFigure(readLongNumber(money));
    screen_.updateChips();
}

void Wallet::setMyEnergy(const std::string& energy) {
    energy_.setFigure(readLongNumber(energy));
    screen_.updateChips();
}

void Wallet::OnStakesCollected(const std::string& money) {
    money_.settle(advance_cause::kBids);
    money_.settle(advance_cause::kTicket);
    if (!money.empty()) setMoney(money);
}

void Wallet::advanceMoney(const std::string& cause, std::int64_t amount) {
    money_.advance(cause, amount);
    screen_.updateChips();
}

void Wallet::advanceEnergy(const std::string& cause, std::int64_t amount) {
    energy_.advance(cause, amount);
    screen_.updateChips();
}

void Wallet::settle(const std::string& cause) {
    money_.settle(cause);
    energy_.settle(cause);
}

void Wallet::withdraw(const std::string& cause) {
    money_.withdraw(cause);
    energy_.withdraw(cause);
    screen_.updateChips();
}

void Wallet::setMyXP(const std::string& xp) { myXP_ = readLongNumber(xp) < 1 ? "0" : xp; }

void Wallet::setMyLevel(const std::string& level) {
    const std::int64_t before = readLongNumber(myLevel_);
    const std::int64_t now = readLongNumber(level);
    if (before > 0 && before < now) {
        dialogs_.showMessageDialogWithTimeout(POPUP_TYPE::ShortNotice,
                                              "Congratulations, you have levelled up to Level " + level, 3);
    }
    myLevel_ = now == 0 ? "0" : level;
    quobi::AnalyticsHandler::getInstance()->setUserLevel(level);
}

std::string Wallet::getMoneyInFormat() const {
    const std::int64_t money = getMoneyInInt();
    return money == 0 ? "0" : GameHelper::getInstance()->getChipsInShortFormat(money);
}

}  // namespace roles
