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
#include "platform/web/web_address.h"
#include "widgets/errands/action_words.h"

using namespace engine;

namespace {

using Press = AlertKind::Press;

constexpr float kPauseAfterRemoval = 0.3f;
constexpr int kMostRows = 50;  // A longer list would load slowly, because the height of every row is calculated.

// Saves that the player has seen the alert, in a setting that is named after the alert's id. The server chooses the id,
// so the id must not be the key of one of the game's own settings.
void markAsSeen(const AlertStruct& alert) {
    if (!alert.alertid.empty() && !keys::isOwnKey(alert.alertid)) settings().setBool(alert.alertid, true);
}

void answerGift(const AlertStruct& alert, const std::string& answer) {
    controller().inventory().acceptSendEnergy(answer, alert.senderID, alert.energyup, alert.alertid);
}

// Opens links to screens of the game directly, because the device would only send them back to the game. All other
// links open outside the game.
void openLink(const std::string& address) {
    if (quobi::isWebAddress(address) || !controller().deepLinks().isDeepLinkOrFinishUrlString(address)) {
        quobi::openOutside(address);
    }
}

void buttonCallBacks(const AlertStruct& alert) {
    const std::string& action = alert.callto;
    if (action.find("com.quobi") != std::string::npos) {
        controller().store().purchaseProductForSKU(action);
    } else if (action == "tapjoy") {
        controller().store().getChipsForFreePressed(roles::Store::kFreeEnergy);
    } else if (action == "consumable") {
        answerGift(alert, alert.buttontext);
    } else if (action == "powerupstore") {
        if (controller().navigation().requireOnline()) controller().store().getIAPListForPowerUps();
    } else if (action == "whatsapp") {
        controller().sharing().callShareViaWhatsApp("SHAREVIA_LOBBY", "calling from alert layer", "");
    } else {
        runActionWord(action, {.screen = "Alert Layer"});
    }
}

}  // namespace

AlertLayer::AlertLayer()
    : ListPanel({.title = "ALERTS",
                 .breadcrumb = "AlertLayer::tableViewIfCase",
                 .menuTag = menu_tag::kAlerts,
                 .closing = Closing::TouchOutside,
                 .width = AlertRow::listWidth(),
                 .rim = 7,
                 .footroom = 80}) {
    tableView_->setDelegate(this);
    addEmptyState();
}

void AlertLayer::addEmptyState() {
    emptyState_ = putInMiddle(*panel_, create<Node>());
    const auto picture = put(*emptyState_, makeSprite("yarvel_no_alerts.png"), {0, 70});
    picture->setScale(0.75f);
    const auto caption = makeLabel("SORRY!", fonts::kBold, 56);
    put(*picture, caption, picture->at(1, 1) - Vec2{0.7f * caption->width(), caption->height()});
    put(*emptyState_, makeLabel("Sorry no alerts!", fonts::kMedium, 44, palette::kHeader),
        {0, picture->y() - 0.45f * picture->height()});
}

void AlertLayer::setList(std::vector<AlertStruct> alerts) {
    pendingDownloads_.cancelAll();
    alerts_ = std::move(alerts);
    reload();
}

void AlertLayer::reload() {
    std::for_each_n(alerts_.begin(), rowCount(*tableView_), markAsSeen);
    emptyState_->setVisible(alerts_.empty());
    reloadKeepingOffset(*tableView_);
}

void AlertLayer::updatePicURL(const std::string& pictureUrl, const std::string& playerId) {
    // Alerts from the server itself have no sender id. An empty `playerId` would match all of them.
    if (playerId.empty()) return;
    bool wasMissing = false;
    for (AlertStruct& alert : alerts_) {
        if (alert.senderID != playerId) continue;
        wasMissing |= alert.imageurl.empty();
        // If the URL is empty, the picture came with the player's vCard and is already stored on the device. Reloading
        // the list below is enough to show the picture.
        if (pictureUrl.empty()) continue;
        alert.imageurl = pictureUrl;
        controller().adminMessages().updateAlert(alert);
    }
    if (wasMissing) reloadKeepingOffset(*tableView_);
}

void AlertLayer::hiding() {
    pendingDownloads_.cancelAll();
    ListPanel::hiding();
}

int AlertLayer::rowCount(ListView&) { return std::min(static_cast<int>(alerts_.size()), kMostRows); }

Size AlertLayer::rowSize(ListView& list, int index) {
    return {list.width(), calculateHeightOfRow(alerts_[index]) + AlertRow::kGap};
}

Ref<ListRow> AlertLayer::makeRow(ListView&, int index) {
    return create<AlertRow>(alerts_[index], pendingDownloads_,
                            AlertRow::Callbacks{.pressed = std::bind_front(&AlertLayer::buttonPressed, this),
                                                .ticked = std::bind_front(&AlertLayer::keepSecondsLeft, this),
                                                .expired = std::bind_front(&AlertLayer::removeAlert, this)});
}

void AlertLayer::rowTouched(ListView&, ListRow& row) {
    const AlertStruct& alert = alerts_[row.index()];
    if (kindOf(alert).layout == AlertKind::Layout::Promotion) openLink(alert.callto);
}

AlertStruct* AlertLayer::findAlert(const std::string& id) {
    const auto alert = std::ranges::find(alerts_, id, &AlertStruct::alertid);
    return alert == alerts_.end() ? nullptr : &*alert;
}

void AlertLayer::buttonPressed(const std::string& id, AlertRow::Button button) {
    if (!findAlert(id)) return;
    // The button's action may remove this panel or replace its list of alerts. `self` keeps the panel alive, and
    // `alert` is a copy that stays valid.
    const Ref<AlertLayer> kept = this;
    const AlertStruct alert = *findAlert(id);
    const Press press = kindOf(alert).press;
    // Without a connection, the reply to a gift would not be sent. The alert would be removed and the gift lost.
    if (press == Press::AnswersGift && !controller().navigation().requireOnline()) return;

    if (button == AlertRow::Button::Close) {
        if (press == Press::AnswersGift) answerGift(alert, alert.button2text);
        return removeAlert(id);
    }
    if (press == Press::OpensLink) openLink(alert.callto);
    if (press == Press::Buys && !alert.callto.empty()) controller().store().purchaseProductForSKU(alert.callto);
    if (press == Press::RunsAction || press == Press::AnswersGift) buttonCallBacks(alert);
    if (press == Press::Removes || press == Press::AnswersGift) removeAlert(id);
}

void AlertLayer::keepSecondsLeft(const std::string& id, std::int64_t seconds) {
    AlertStruct* alert = findAlert(id);
    if (!alert) return;
    alert->*kindOf(*alert).seconds = std::to_string(seconds);
    controller().adminMessages().updateAlert(*alert);
}

void AlertLayer::removeAlert(const std::string& id) {
    if (const AlertStruct* alert = findAlert(id)) removeCellAtIndex(alert - alerts_.data());
}

void AlertLayer::removeCellAtIndex(std::ptrdiff_t index) {
    controller().adminMessages().removeAlertFromList(alerts_[index].alertid);
    alerts_.erase(alerts_.begin() + index);
    reload();
    ignoreTaps(kPauseAfterRemoval);
}

void AlertLayer::setContentOffset(Vec2 offset) {
    if (tableView_->innerSize().height > tableView_->height()) tableView_->setOffset(offset);
}
