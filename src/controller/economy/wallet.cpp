#include "controller/economy/wallet.h"

#include "controller/role_body.h"
#include "platform/device/game_helper.h"
#include "platform/text/read_number.h"
#include "protocol/store/inventory.h"
#include "sdk/analytics_handler.h"

using quobi::readLongNumber;

namespace roles {
namespace {

std::string positiveOrZero(const std::string& amount) { return readLongNumber(amount) < 1 ? "0" : amount; }

}  // namespace

Wallet::Wallet(const Basics& basics) : Role(basics) {
    me_.SignalLoggedOut.connect([this] { myLevel_ = "0"; });
}

void Wallet::OnPlayerUpdateMoneyReceived(const YarvelPlayerUpdateMoneyStruct& owned) {
    if (!owned.message.empty()) dialogs_.acknowledge(owned.message);
    unlimitedEnergy_ = owned.has_unlimited_energy;
    money_ = positiveOrZero(owned.money);
    myEnergy_ = positiveOrZero(owned.energy);
    setMyLevel(owned.level);
    setMyXP(owned.xp);
    setMyTrophies(owned.trophy);
    screen_.updateChips();
}

void Wallet::setMoney(const std::string& money) {
    money_ = positiveOrZero(money);
    screen_.updateChips();
}

void Wallet::setMyEnergy(const std::string& energy) {
    myEnergy_ = positiveOrZero(energy);
    screen_.updateChips();
}

void Wallet::setMyXP(const std::string& xp) { myXP_ = positiveOrZero(xp); }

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

std::int64_t Wallet::getMoneyInInt() const { return readLongNumber(money_); }

std::string Wallet::getMoneyInFormat() const {
    const std::int64_t money = getMoneyInInt();
    return money == 0 ? "0" : GameHelper::getInstance()->getChipsInShortFormat(money);
}

}  // namespace roles
