#include "dialogs/alert_layer.h"

#include <algorithm>

#include "controller/economy/admin_messages.h"
#include "controller/economy/inventory.h"
#include "controller/economy/store.h"
#include "controller/entry/deep_links.h"
#include "controller/flow/navigation.h"
#include "controller/game_controller.h"
#include "controller/social/sharing.h"
#include "platform/settings_keys.h"
#include "platform/web/external_urls.h"
#include "widgets/actions/server_actions.h"

using namespace engine;

namespace {

using ButtonAction = AlertPresentation::ButtonAction;

constexpr float kPauseAfterMoveSeconds = 0.3f;  // Taps are ignored after the rows have moved.

// Saves that the player has seen the alert, in a setting that is named after the alert's id. The server chooses the id,
// so the id must not be the key of one of the game's own settings.
void markAsSeen(const AlertStruct& alert) {
    if (!alert.alertid.empty() && !keys::isReservedKey(alert.alertid)) settings().setBool(alert.alertid, true);
}

void answerGift(const AlertStruct& alert, const std::string& reply) {
    controller().inventory().acceptSendEnergy(reply, alert.senderID, alert.energyup, alert.alertid);
}

// Opens links to the web and the app store outside the game, and passes the game's own links to the controller.
void openLink(const std::string& url) {
    if (quobi::isWebUrl(url) || !controller().deepLinks().isDeepLinkOrFinishUrlString(url)) {
        quobi::openExternally(url);
    }
}

void buttonCallBacks(const AlertStruct& alert) {
    const std::string& action = alert.callto;
    if (action.find("com.quobi") != std::string::npos) {
        controller().store().purchaseProductForSKU(action);
    } else if (action == "tapjoy") {
        controller().store().getChipsForFreePressed(roles::Store::kOfferWallForEnergy);
    } else if (action == "consumable") {
        answerGift(alert, alert.buttontext);
    } else if (action == "powerupstore") {
        if (controller().navigation().checkOnlineOrShowRetryDialog()) controller().store().getIAPListForPowerUps();
    } else if (action == "whatsapp") {
        controller().sharing().callShareViaWhatsApp("SHAREVIA_LOBBY", "calling from alert layer", "");
    } else {
        runServerAction(action, {.screenName = "Alert Layer"});
    }
}

}  // namespace

AlertLayer::AlertLayer()
    : ListPanel({.title = "ALERTS",
                 .crashLogMessage = "AlertLayer::tableViewIfCase",
                 .menuTag = menu_tag::kAlerts,
                 .closeTrigger = CloseTrigger::TouchOutside,
                 .width = AlertRow::listWidth(),
                 .listBackgroundMargin = 7,
                 .spaceBelowList = 80}) {
    listView_->setDelegate(this);
    addNoAlertsMessage();
}

void AlertLayer::addNoAlertsMessage() {
    noAlertsMessage_ = putInCenter(*panelBackground_, create<Node>());
    const auto picture = put(*noAlertsMessage_, makeSprite("yarvel_no_alerts.png"), {0, 70});
    picture->setScale(0.75f);
    const auto caption = makeLabel("SORRY!", fonts::kBold, 56);
    put(*picture, caption, picture->at(1, 1) - Vec2{0.7f * caption->width(), caption->height()});
    put(*noAlertsMessage_, makeLabel("Sorry no alerts!", fonts::kMedium, 44, palette::kHeader),
        {0, picture->y() - 0.45f * picture->height()});
}

void AlertLayer::setList(std::vector<AlertStruct> alerts) {
    pendingDownloads_.cancelAll();
    alerts_ = std::move(alerts);
    std::ranges::for_each(alerts_, markAsSeen);
    reloadAlertList();
}

void AlertLayer::reloadAlertList() {
    noAlertsMessage_->setVisible(alerts_.empty());
    reloadListKeepingScrollPosition(*listView_);
}

void AlertLayer::updatePicURL(const std::string& pictureUrl, const std::string& playerId) {
    // Alerts from the server itself have no sender id. An empty `playerId` would match all of them.
    if (playerId.empty()) return;
    bool wasMissing = false;
    for (AlertStruct& alert : alerts_) {
        if (alert.senderID != playerId) continue;
        wasMissing |= alert.imageurl.empty();
        // An empty URL means that the player's vCard has arrived. If it contains a picture, the picture is stored on
        // the device, and reloading the list below is enough to show it.
        if (pictureUrl.empty()) continue;
        alert.imageurl = pictureUrl;
        controller().adminMessages().updateAlert(alert);
    }
    if (wasMissing) reloadListKeepingScrollPosition(*listView_);
}

void AlertLayer::onHide() {
    pendingDownloads_.cancelAll();
    ListPanel::onHide();
}

int AlertLayer::rowCount(ListView&) { return static_cast<int>(alerts_.size()); }

Size AlertLayer::rowSize(ListView& list, int index) {
    return {list.width(), calculateHeightOfRow(alerts_[index]) + AlertRow::kRowGap};
}

Ref<ListRow> AlertLayer::makeRow(ListView&, int index) {
    return create<AlertRow>(alerts_[index], pendingDownloads_,
                            AlertRow::Callbacks{.onButtonPressed = std::bind_front(&AlertLayer::buttonPressed, this),
                                                .onExpired = std::bind_front(&AlertLayer::removeAlert, this)});
}

void AlertLayer::onRowTapped(ListView&, ListRow& row) {
    const AlertStruct& alert = alerts_[row.index()];
    if (alertPresentationOf(alert).layout == AlertPresentation::Layout::Promotion) openLink(alert.callto);
}

AlertStruct* AlertLayer::findAlert(const std::string& id) {
    const auto alert = std::ranges::find(alerts_, id, &AlertStruct::alertid);
    return alert == alerts_.end() ? nullptr : &*alert;
}

void AlertLayer::buttonPressed(const std::string& id, AlertRow::Button button) {
    if (!findAlert(id)) return;
    // The button's action may remove this panel or replace its list of alerts. `self` keeps the panel alive, and
    // `alert` is a copy that stays valid.
    const Ref<AlertLayer> self = this;
    const AlertStruct alert = *findAlert(id);
    const ButtonAction action = alertPresentationOf(alert).buttonAction;
    // Without a connection, the reply to a gift may never be sent, and the gift would be lost together with the alert.
    if (action == ButtonAction::AnswerGift && !controller().navigation().checkOnlineOrShowRetryDialog()) return;

    if (button == AlertRow::Button::Close) {
        if (action == ButtonAction::AnswerGift) answerGift(alert, alert.button2text);
        return removeAlert(id);
    }
    if (action == ButtonAction::OpenLink) openLink(alert.callto);
    if (action == ButtonAction::BuyProduct && !alert.callto.empty())
        controller().store().purchaseProductForSKU(alert.callto);
    if (action == ButtonAction::RunAction || action == ButtonAction::AnswerGift) buttonCallBacks(alert);
    if (action == ButtonAction::RemoveAlert || action == ButtonAction::AnswerGift) removeAlert(id);
}

void AlertLayer::removeAlert(const std::string& id) {
    if (const AlertStruct* alert = findAlert(id)) removeCellAtIndex(alert - alerts_.data());
}

void AlertLayer::removeCellAtIndex(std::ptrdiff_t index) {
    controller().adminMessages().removeAlertFromList(alerts_[index].alertid);
    alerts_.erase(alerts_.begin() + index);
    reloadAlertList();
    ignoreTaps(kPauseAfterMoveSeconds);
}

void AlertLayer::setContentOffset(Vec2 offset) {
    if (listView_->innerSize().height > listView_->height()) listView_->setOffset(offset);
}
