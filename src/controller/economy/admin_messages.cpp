#include "controller/economy/admin_messages.h"

#include <algorithm>
#include <utility>

#include "controller/economy/inventory.h"
#include "controller/economy/store.h"
#include "controller/role_body.h"
#include "platform/web/web_address.h"

namespace roles {
namespace {

constexpr int kSecondsOfImportantNews = 3600;
// The inbox measures all of its rows at once. The server sends what is left at the next login.
constexpr std::size_t kMostAlerts = 50;

// The inbox notes each alert that it has shown under the alert's id.
bool wasSeen(const AlertStruct& alert) {
    return !keys::isOwnKey(alert.alertid) && engine::settings().getBool(alert.alertid);
}

}  // namespace

AdminMessages::AdminMessages(const Basics& basics, Store& store, const Inventory& inventory)
    : Role(basics), store_(store), inventory_(inventory) {
    me_.SignalLoggedOut.connect([this] {
        alertList_.clear();
        allAlertsSeen_ = true;
        handleAlerts({});  // takes the mark away
        pendingInternalWebUrl_.clear();
    });
    me_.SignalAccountChanged.connect([this] { pendingAdminMessages_.clear(); });
}

void AdminMessages::OnAdminMessageReceived(const YarvelAdminMessageStruct& message) {
    if (!screen_.runningSplash() && !screen_.runningPlay()) {
        actOn(message, Moment::Arrival);
    } else if (message.kind == "important") {
        banners_.showNotificationMessage(message.message, kSecondsOfImportantNews, false);
    } else if (message.kind == "maintainence") {
        notice_ = dialogs_.showMessageDialog(POPUP_TYPE::Message, message.message);
    } else if (message.kind == "notification") {
        banners_.showNotificationMessage(message.message, message.notificationTimeout, false);
    } else {
        pendingAdminMessages_.push_back(message);
    }
}

void AdminMessages::showPendingAdminMessages() {
    for (const auto& message : std::exchange(pendingAdminMessages_, {})) actOn(message, Moment::Replay);
}

void AdminMessages::actOn(const YarvelAdminMessageStruct& message, Moment moment) {
    const std::string& kind = message.kind;
    if (kind == "gameserver_connected") return;
    if (!message.loyaltyBonus.days.empty()) {
        currentLoyaltyBonus_ = message.loyaltyBonus;
        showDailyBonusLayer(moment == Moment::Arrival && config_.configValues().tapjoyCoinEnabled);
    } else if (kind == "rate_us") {
        showRateUsLayer(message.message, message.url);
    } else if (kind == "buy_chips" || kind == "buy_energy" || kind == "buy_powerup") {
        offerToBuy(message, moment);
    } else if (kind == "alert") {
        handleAlerts(message.alerts);
    } else if (kind == "internalweb" || kind == "externalweb") {
        offerWebPage(message);
    } else if (kind == "notification") {
        banners_.showNotificationMessage(message.message, message.notificationTimeout, false);
    } else if (kind == "server_popup" && message.notificationTimeout > 0) {
        dialogs_.showMessageDialogWithTimeout(POPUP_TYPE::Message, message.message, message.notificationTimeout);
    } else if (kind == "server_popup") {
        notice_ = dialogs_.showMessageDialog(POPUP_TYPE::Message, message.message);
    }
}

void AdminMessages::offerToBuy(const YarvelAdminMessageStruct& message, Moment moment) {
    const auto openStore = [this, kind = message.kind, moment](bool buy) {
        if (!buy) return;
        if (kind == "buy_chips") {
            store_.setCoinStoreSource(moment == Moment::Arrival ? "low chips popup" : "Admin message");
            store_.getIAPListForChips();
        } else if (kind == "buy_energy") {
            store_.setCoinStoreSource("Admin Message");
            store_.getIAPListForEnergy();
        } else {
            store_.getIAPListForPowerUps();
        }
    };
    dialogs_.confirm(POPUP_TYPE::BuyCoins, message.message, "Buy Now", "Buy Later", openStore);
}

// A page with a text opens when the player has read that.
void AdminMessages::offerWebPage(const YarvelAdminMessageStruct& message) {
    if (message.url.empty()) return;
    const bool inGame = message.kind == "internalweb";
    const auto open = [this, inGame, url = message.url] {
        if (inGame) {
            executeInternalWebViewRequest(url);
        } else {
            quobi::openOutside(url);
        }
    };
    if (!message.message.empty()) {
        panels_.hideAnyOpenLayers();
        dialogs_.acknowledge(message.message, open);
        return;
    }
    if (inGame) {
        pendingInternalWebUrl_ = message.url;
        panels_.hideAnyOpenLayers();
    }
    open();
}

void AdminMessages::executeInternalWebViewRequest(const std::string& url) {
    const std::string page = url.empty() ? pendingInternalWebUrl_ : url;
    const LobbyScreen* lobby = screen_.runningLobby();
    if (page.empty() || !lobby || !lobby->isGameSeletionMenu()) return;
    if (CallBackHandler* scene = screen_.currentHandler()) scene->showWebView(page);
}

void AdminMessages::showAlertLayer() {
    if (auto* inbox = panels_.findPanel<AlertsPanel>(PanelKind::Alerts)) inbox->setList(alertList_);
    if (panels_.togglePanel(PanelKind::Alerts)) return;
    panels_.addPanel<AlertsPanel>(PanelKind::Alerts, [this](AlertsPanel& panel) { panel.setList(alertList_); });
}

// The inbox counts what it is given as seen, so one that is hidden gets nothing until it opens again.
void AdminMessages::handleAlerts(const std::vector<AlertStruct>& alerts) {
    auto* inbox = panels_.findOpenPanel<AlertsPanel>(PanelKind::Alerts);
    for (const AlertStruct& alert : alerts) {
        if (alertList_.size() >= kMostAlerts) break;
        if (std::ranges::count(alertList_, alert.alertid, &AlertStruct::alertid) != 0) continue;
        if (inventory_.isAnswerToGiftOnTheWay(alert.alertid)) continue;  // the server has yet to hear it
        if (!inbox && !wasSeen(alert)) allAlertsSeen_ = false;
        alertList_.push_back(alert);
    }
    LobbyScreen* lobby = screen_.runningLobby();
    if (lobby && lobby->isGameSeletionMenu()) lobby->showAlertExcalmation(!allAlertsSeen_);
    if (inbox) inbox->setList(alertList_);
}

void AdminMessages::updateAlert(const AlertStruct& changed) {
    const auto alert = std::ranges::find(alertList_, changed.alertid, &AlertStruct::alertid);
    if (alert != alertList_.end()) *alert = changed;
}

void AdminMessages::removeAlertFromList(const std::string& alertId) {
    const auto alert = std::ranges::find(alertList_, alertId, &AlertStruct::alertid);
    if (alert != alertList_.end()) alertList_.erase(alert);
}

void AdminMessages::showDailyBonusLayer(bool offerWall) {
    const auto fill = [&](DailyBonusPanel& panel) {
        panel.setList(currentLoyaltyBonus_);
        panel.setTapJoyStatus(offerWall);
    };
    panels_.hideAnyOpenLayers(PanelKind::DailyBonus);
    if (auto* panel = panels_.findPanel<DailyBonusPanel>(PanelKind::DailyBonus)) {
        fill(*panel);
        if (!panels_.isPanelOpen(PanelKind::DailyBonus)) panel->animateToShow(true);
    } else {
        panels_.addPanel<DailyBonusPanel>(PanelKind::DailyBonus, fill);
    }
}

void AdminMessages::showRateUsLayer(const std::string& text, const std::string& second) {
    screen_.factory().userTapOnRateButton(text.empty() ? "Love playing 'Yarvel Quiz' ? \n Please rate us." : text,
                                          second);
}

}  // namespace roles
