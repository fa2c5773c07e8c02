#include "controller/economy/wallet.h"

#include "controller/role_body.h"
#include "platform/device/game_helper.h"
#include "platform/text/read_number.h"
#include "protocol/store/inventory.h"
#include "sdk/analytics_handler.h"

using quobi::readLongNumber;

namespace roles {
namespace {

// Does nothing if the text is empty, because then the server has not sent this amount.
void takeFigure(Balance& balance, const std::string& figure) {
    if (!figure.empty()) balance.setFigure(readLongNumber(figure));
}

}  // namespace

Wallet::Wallet(const Basics& basics) : Role(basics) {
    me_.SignalLoggedOut.connect([this] {
        myLevel_ = "0";
        // Cancels the changes whose requests will get no reply. Keeps the bids, because the bidding page shows them
        // until the player returns to the table or the table closes.
        money_.withdrawAllBut(advance_cause::kBids);
        energy_.withdraw(advance_cause::kJoin);
    });
    me_.SignalAccountChanged.connect([this] {
        money_ = energy_ = {};
        myXP_ = myTrophies_ = "0";
        unlimitedEnergy_ = "false";
        screen_.updateChips();
    });
    table_.SignalWayEnded.connect([this] { withdraw(advance_cause::kJoin); });
}

void Wallet::OnPlayerUpdateMoneyReceived(const YarvelPlayerUpdateMoneyStruct& owned) {
    if (!owned.message.empty()) {
        news_.tell(owned.message, [this, text = owned.message] { dialogs_.acknowledge(text); });
    }
    unlimitedEnergy_ = owned.has_unlimited_energy;
    takeFigure(money_, owned.money);
    takeFigure(energy_, owned.energy);
    if (!owned.level.empty()) setMyLevel(owned.level);
    if (!owned.xp.empty()) setMyXP(owned.xp);
    if (!owned.trophy.empty()) setMyTrophies(owned.trophy);
    screen_.updateChips();
}

void Wallet::setMoney(const std::string& money) {
    takeFigure(money_, money);
    screen_.updateChips();
}

void Wallet::setMyEnergy(const std::string& energy) {
    takeFigure(energy_, energy);
    screen_.updateChips();
}

void Wallet::OnStakesCollected(const std::string& money) {
    money_.settle(advance_cause::kBids);
    money_.settle(advance_cause::kTicket);
    setMoney(money);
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
    screen_.updateChips();  // confirming a change can remove it, and the displayed amount then changes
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
    // While a guest's account is merged into this one, the new level may be the guest's. So this does not congratulate
    // the player.
    if (before > 0 && before < now && !me_.isMigrating()) {
        const auto congratulate = [this, level, now] {
            if (readLongNumber(myLevel_) > now) return;  // a higher level has already been announced
            dialogs_.showMessageDialogWithTimeout(POPUP_TYPE::ShortNotice,
                                                  "Congratulations, you have levelled up to Level " + level, 3);
        };
        // Shows the message at once on the result screen. Otherwise waits, because the message would cover a question.
        const PlayScreen* play = screen_.runningPlay();
        const bool isAtResult = play && play->showsResult();
        if (isAtResult) {
            congratulate();
        } else {
            news_.tell("level " + level, congratulate);
        }
    }
    myLevel_ = now == 0 ? "0" : level;
    quobi::AnalyticsHandler::getInstance()->setUserLevel(level);
}

bool Wallet::hasEnergyForPublic() const {
    return hasUnlimitedEnergy() || energy_.shown() >= config_.getEnergyForPublic();
}

std::string Wallet::getMoneyInFormat() const {
    const std::int64_t money = getMoneyInInt();
    return money == 0 ? "0" : GameHelper::getInstance()->getChipsInShortFormat(money);
}

}  // namespace roles
