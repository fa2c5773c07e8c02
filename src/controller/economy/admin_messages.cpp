#include "controller/economy/admin_messages.h"

#include <algorithm>

#include "controller/economy/inventory.h"
#include "controller/economy/store.h"
#include "controller/role_includes.h"
#include "platform/text/read_number.h"
#include "platform/web/external_urls.h"

namespace roles {
namespace {

constexpr int kImportantMessageSeconds = 3600;
constexpr int kMaintenanceMessageSeconds = 10;

// When the inbox shows an alert, it saves a setting that is named after the alert's id.
bool wasSeen(const AlertStruct& alert) {
    return !keys::isReservedKey(alert.alertid) && engine::settings().getBool(alert.alertid);
}

// Applies the new countdown of an offer that the server has sent again. The button text of an offer contains the
// seconds to its end. If this text is the same as before, the countdown starts again only if it has already ended.
// Other alerts keep their button text, because it belongs to the action of the button.
void updateCountdown(AlertStruct& knownAlert, const AlertStruct& repeatedAlert) {
    if (knownAlert.category != "TIMER_CALLBACK") return;
    const std::uint64_t secondsPassed = (repeatedAlert.countdownStartMs - knownAlert.countdownStartMs) / 1000;
    const bool hasEnded = static_cast<std::int64_t>(secondsPassed) >= quobi::readInt64(knownAlert.buttontext);
    if (!hasEnded && knownAlert.buttontext == repeatedAlert.buttontext) return;
    knownAlert.buttontext = repeatedAlert.buttontext;
    knownAlert.countdownStartMs = repeatedAlert.countdownStartMs;
}

}  // namespace

AdminMessages::AdminMessages(const CommonRoles& commonRoles, Store& store, const Inventory& inventory)
    : Role(commonRoles), store_(store), inventory_(inventory) {
    me_.SignalLoggedOut.connect([this] {
        alertList_.clear();
        setAllAlertsSeen(true);
    });
}

void AdminMessages::OnAdminMessageReceived(const YarvelAdminMessageStruct& message) {
    const std::string& kind = message.kind;
    if (kind == "gameserver_connected") return;
    if (!message.loyaltyBonus.dailyBonuses.empty()) {
        handleLoyaltyBonus(message.loyaltyBonus);
    } else if (kind == "alert") {
        handleAlerts(message.alerts);
    } else if (kind == "notification") {
        banners_.showNotificationMessage(message.message, message.notificationTimeoutSeconds, false);
    } else if (kind == "important" || kind == "maintainence") {
        handleServiceMessage(message);
    } else if (mayBeRequestedByOpenPage(message)) {
        openMessage(message);
    } else {
        popUpQueue_.openWhenPlayerIsFree(kind + message.message + message.url,
                                         [this, message] { openMessage(message); });
    }
}

// Returns whether the message opens a web page that the player may have requested with a tap on the page that is open.
bool AdminMessages::mayBeRequestedByOpenPage(const YarvelAdminMessageStruct& message) const {
    return message.kind == "internalweb" && message.message.empty() && screen_.factory().currentPageUrl() &&
           screen_.getCurrentMenuOfParallax() == MenuType::GameSelection;
}

// A new bonus replaces the earlier one, also in the open panel.
void AdminMessages::handleLoyaltyBonus(const LoyaltyBonusStruct& bonus) {
    const auto show = [this, bonus] { showDailyBonusLayer(bonus, config_.configValues().tapjoyCoinEnabled); };
    if (panels_.isPanelOpen(PanelKind::DailyBonus)) show();
    popUpQueue_.openWhenPlayerIsFree("daily bonus", show);
}

// Shows a service message as a banner. In the lobby, the message is ignored. On the splash screen, a maintenance
// message waits until the lobby is open, and then opens as a dialog.
void AdminMessages::handleServiceMessage(const YarvelAdminMessageStruct& message) {
    if (screen_.runningSplash() && message.kind == "maintainence") {
        popUpQueue_.openWhenPlayerIsFree(message.kind,
                                         [this, text = message.message] { dialogs_.showOkMessage(text); });
    } else if (!screen_.runningLobby()) {
        const int seconds = message.kind == "important" ? kImportantMessageSeconds : kMaintenanceMessageSeconds;
        banners_.showNotificationMessage(message.message, seconds, false);
    }
}

void AdminMessages::openMessage(const YarvelAdminMessageStruct& message) {
    const std::string& kind = message.kind;
    if (kind == "rate_us") {
        showRateUsLayer(message.message, message.url);
    } else if (kind == "buy_chips" || kind == "buy_energy" || kind == "buy_powerup") {
        askToBuy(message);
    } else if (kind == "internalweb" || kind == "externalweb") {
        openWebPage(message);
    } else if (kind == "server_popup" && message.notificationTimeoutSeconds > 0) {
        dialogs_.showMessageDialogWithTimeout(POPUP_TYPE::Message, message.message, message.notificationTimeoutSeconds);
    } else if (kind == "server_popup") {
        dialogs_.showOkMessage(message.message);
    }
}

void AdminMessages::askToBuy(const YarvelAdminMessageStruct& message) {
    const auto openStore = [this, kind = message.kind](bool buy) {
        if (!buy) return;
        if (kind == "buy_chips") {
            store_.setCoinStoreSource("low chips popup");
            store_.getIAPListForChips();
        } else if (kind == "buy_energy") {
            store_.setCoinStoreSource("Admin Message");
            store_.getIAPListForEnergy();
        } else {
            store_.getIAPListForPowerUps();
        }
    };
    dialogs_.askForConfirmation(POPUP_TYPE::BuyCoins, message.message, "Buy Now", "Buy Later", openStore);
}

// If the message contains a text, shows the text first. The page opens when the player presses "OK".
void AdminMessages::openWebPage(const YarvelAdminMessageStruct& message) {
    if (message.url.empty()) return;
    const auto openPage = [this, inGame = message.kind == "internalweb", url = message.url] {
        if (inGame) {
            executeInternalWebViewRequest(url);
        } else {
            quobi::openExternally(url);
        }
    };
    if (message.message.empty()) return openPage();
    dialogs_.showOkMessage(message.message, openPage);
}

void AdminMessages::executeInternalWebViewRequest(const std::string& url) {
    const LobbyScreen* lobby = screen_.runningLobby();
    if (url.empty() || !lobby || !lobby->isGameSeletionMenu()) return;
    if (CallBackHandler* scene = screen_.currentHandler()) scene->showWebView(url);
}

void AdminMessages::openLaunchWebPage() {
    engine::Settings& settings = engine::settings();
    if (settings.getText(keys::kNextLaunchPage).empty() || settings.getBool(keys::kNextLaunchPageShown)) return;
    popUpQueue_.openWhenPlayerIsFree("page of this launch", [this, &settings] {
        executeInternalWebViewRequest(settings.getText(keys::kNextLaunchPage));
        settings.setText(keys::kNextLaunchPage, "");
        settings.setBool(keys::kNextLaunchPageShown, true);
    });
}

void AdminMessages::showAlertLayer() {
    if (panels_.closePanel(PanelKind::Alerts)) return;
    setAllAlertsSeen(true);
    panels_.openPanel<AlertsPanel>(PanelKind::Alerts, [this](AlertsPanel& panel) { panel.setList(alertList_); });
}

void AdminMessages::setAllAlertsSeen(bool seen) {
    allAlertsSeen_ = seen;
    if (auto* lobby = screen_.runningLobby()) lobby->showAlertExcalmation(!seen);
}

// Updates the inbox only while it is open, because the inbox marks the alerts that it receives as seen.
void AdminMessages::handleAlerts(const std::vector<AlertStruct>& alerts) {
    auto* inbox = panels_.findOpenPanel<AlertsPanel>(PanelKind::Alerts);
    for (const AlertStruct& alert : alerts) {
        const auto known = std::ranges::find(alertList_, alert.alertid, &AlertStruct::alertid);
        if (known != alertList_.end()) {
            updateCountdown(*known, alert);
            continue;
        }
        // The player has already answered this alert, but the server has not confirmed the answer yet.
        if (inventory_.isGiftReplyPending(alert.alertid)) continue;
        if (!inbox && !wasSeen(alert)) allAlertsSeen_ = false;
        alertList_.push_back(alert);
    }
    setAllAlertsSeen(allAlertsSeen_);
    if (inbox) inbox->setList(alertList_);
}

void AdminMessages::updateAlert(const AlertStruct& changedAlert) {
    const auto alert = std::ranges::find(alertList_, changedAlert.alertid, &AlertStruct::alertid);
    if (alert != alertList_.end()) *alert = changedAlert;
}

void AdminMessages::removeAlertFromList(const std::string& alertId) {
    const auto alert = std::ranges::find(alertList_, alertId, &AlertStruct::alertid);
    if (alert != alertList_.end()) alertList_.erase(alert);
}

void AdminMessages::showDailyBonusLayer(const LoyaltyBonusStruct& bonus, bool hasOfferWall) {
    panels_.openPanel<DailyBonusPanel>(PanelKind::DailyBonus, [&](DailyBonusPanel& panel) {
        panel.setList(bonus);
        panel.setTapJoyStatus(hasOfferWall);
    });
}

void AdminMessages::showRateUsLayer(const std::string& text, const std::string& detail) {
    screen_.factory().userTapOnRateButton(text.empty() ? "Love playing 'Yarvel Quiz' ? \n Please rate us." : text,
                                          detail);
}

}  // namespace roles
