/*
 * Builds the panel of the party room from top to bottom and fills it with the state of
 * currentGame(). The constructor places each row relative to an earlier one, so the order of its
 * calls matters. Afterwards refresh() updates the name, code, visible buttons and countdown, while
 * showSecondsUntilStart() changes just the number. Taps go through free functions to the
 * controller, and those that need a party check currentGame() first. Sharing, nearby publishing
 * and the chat mark each have a counterpart that ends the state: onShareClosed(),
 * setNearbyCheckBox() and turnChatExcalmationOff().
 */
#include "lobby/waiting/party_panel.h"

#include <algorithm>

#include "controller/base/analytics.h"
#include "controller/overlays/dialogs.h"
#include "controller/overlays/panels.h"
#include "controller/play/party.h"
#include "controller/social/chat.h"
#include "controller/social/nearby_party_discovery.h"
#include "controller/social/sharing.h"
#include "lobby/lobby_kit.h"
#include "lobby/waiting/party_name_box.h"
#include "widgets/panels/icon_button.h"
#include "widgets/panels/publish_nearby_check_box.h"

using namespace engine;

namespace lobby {
namespace {

constexpr Color kVioletText{87, 31, 116};
constexpr Color kWaitingBar{255, 226, 57};
constexpr float kFootHeight = 100;  // height of the area for the start button, at the bottom of the panel
// Distance from the check box down to the countdown. updateTimeLabelPos() also uses half of it to
// move the countdown up when the check box is hidden.
constexpr float kRowHeight = 66;
constexpr float kGap = 10;
constexpr int kExtensionSeconds = 60;
constexpr char kShareSource[] = "source_party";

// Disables the button until the share sheet is closed. Returns the parameter that adds the party's code to the link.
std::string beginSharing(MenuItem& button) {
    quobi::logLine("YARVELQUIZ", "Share button Callback");
    playTapSound();
    button.setEnabled(false);
    // Without a current game, the parameter is still sent, with an empty value.
    return "message=" + (currentGame() ? currentGame()->getPartyCode() : "");
}

void share(MenuItem& button) {
    controller().sharing().callShareVia(kShareSource, beginSharing(button));
    controller().analytics().logAnalyticsEvent("Share_Click");
}

void shareOnWhatsApp(MenuItem& button) {
    controller().sharing().callShareViaWhatsApp(kShareSource, beginSharing(button), "");
    controller().analytics().logAnalyticsEvent("Whatsapp_Click");
}

void addTimeForParty() {
    playTapSound();
    if (currentGame()) controller().party().extendStartPartyBy(currentGame()->getTableId(), kExtensionSeconds);
}

void chatButtonCallback() {
    controller().chat().showChatLayer();
    playTapSound();
}

Ref<IconButton> makeWideButton(IconButton::Style style, const char* caption, MenuItem::Handler onTapped) {
    style.dividerGap = 20;
    style.isCaptionCentered = true;
    return create<IconButton>(style, caption, std::move(onTapped));
}

}  // namespace

// Runs on a tap on "START NOW" and also when the countdown of PartyRoom ends. It is static and
// relies on currentGame() alone, so it needs no panel. Open layers are closed even if there is no
// game to start.
void PartyPanel::startPartySelector() {
    playTapSound();
    if (currentGame()) controller().party().startTheParty(currentGame()->getTableId());
    controller().panels().hideAnyOpenLayers();
}

PartyPanel::PartyPanel() {
    const auto board = makeSprite("party_topbg.png");
    // The board fills the upper part, and the foot below it adds 100 for the start button.
    setContentSize({board->width(), board->height() + kFootHeight});
    setAnchor({0.5f, 0.5f});
    // The tray is 200 high and centered at y = 100, so it reaches from 0 to 200. It is added
    // before the board, which therefore covers its upper half.
    const auto tray = makeNineSlice("party_tray.png", {0.9f * width(), 2 * kFootHeight});
    put(*this, tray, {width() / 2, kFootHeight});
    put(*this, board, {width() / 2, height() - board->height() / 2});
    buttonMenu_ = put(*this, create<Menu>(), {}, 1);
    acceptTouchesOnMenu(*buttonMenu_);

    const auto ribbon = put(*this, makeSprite("party_createpartybg.png"), at(0.5f, 1));
    putInCenter(*ribbon, makeLabel("PARTY CREATED", fonts::kBold, 24, kVioletText));

    // The code box comes first because the name box, the share buttons and the countdown row all
    // take their position or width from it.
    addPartyCodeBox(height() - 200);
    nameBox_ = putBeside(*partyCodeBox_, create<PartyNameBox>(partyCodeBox_->width()), Side::Above, 30);
    addShareButtons();
    publishNearbyCheckBox_ = create<PublishNearbyCheckBox>([this](bool ticked) { nearByCheckbox(ticked); });
    put(*this, publishNearbyCheckBox_, {width() / 2, shareButton_->bounds().y - 48});
    addCountdownRow(publishNearbyCheckBox_->y() - kRowHeight);
    addStartButtonRow(kFootHeight / 2 + 3);

    quobi::logLine("InitParty::init", publishNearbyCheckBox_->isChecked() ? "nearby is on" : "nearby is off");
    // A check box that is already ticked when the panel is created publishes the party at once, as
    // if the player had ticked it.
    if (!publishNearbyCheckBox_->isChecked()) return;
    quobi::logLine("InitParty::init", "nearby Publish");
    nearByCheckbox(true);
}

PartyPanel::~PartyPanel() = default;

void PartyPanel::addPartyCodeBox(float y) {
    partyCodeBox_ = put(*this, makeSprite("partycode_9patch.png"), {width() / 2, y});
    const auto caption = makeLabel("PARTY CODE ", fonts::kBold, 18, kVioletText);
    put(*partyCodeBox_, caption, partyCodeBox_->at(0.5f, 1) - Vec2{0, caption->height() / 2 + 8});
    partyCodeLabel_ = put(*partyCodeBox_, makeLabel("", fonts::kBold, 52), partyCodeBox_->at(0.5f, 0.38f));
}

void PartyPanel::addShareButtons() {
    const Rect above = partyCodeBox_->bounds();
    // The two widths and the gap add up to the width of the code box. For a box of 510, the room
    // is 500, and 290 + 10 + 210 = 510.
    const float room = above.width - kGap;
    whatsAppButton_ = create<IconButton>(
        IconButton::Style{"party_wappbtn.png", "party_wappicon.png", "party_wappline.png", 0.58f * room, 20, 20},
        "WHATSAPP", shareOnWhatsApp);
    put(*buttonMenu_, whatsAppButton_,
        {above.x + whatsAppButton_->width() / 2, above.y - 20 - whatsAppButton_->height() / 2});
    shareButton_ = create<IconButton>(
        IconButton::Style{"party_sharebtn.png", "party_shareicon.png", "party_shareline.png", 0.42f * room}, "SHARE",
        share);
    putBeside(*whatsAppButton_, shareButton_, Side::Right, kGap);
}

void PartyPanel::addCountdownRow(float y) {
    // A provisional place for all four labels. showCountdown() later arranges them through
    // updateTimeLabelPos(), once it is known which of them are visible.
    const Vec2 middle{width() / 2, y};
    countdownPrefixLabel_ = put(*this, makeLabel("STARTING IN ", fonts::kMedium, 22), middle);
    countdownSecondsLabel_ = put(*this, makeLabel("", fonts::kMedium, 30, colors::yellow), middle);
    countdownSuffixLabel_ = put(*this, makeLabel("SECONDS", fonts::kMedium, 22), middle);
    waitingForPlayersLabel_ = put(*this, makeLabel("WAITING FOR PLAYERS...", fonts::kMedium, 22), middle);

    addTimeButton_ = makeButton(makeNineSlice("party_addtime.png", {0.2f * width(), 0}), addTimeForParty);
    putCaption(*addTimeButton_, makeLabel("+1 MIN", fonts::kMedium, 22, colors::black));
    // Lines up the right edge of the button with that of the code box. Its left edge later limits
    // the room for the countdown text.
    put(*buttonMenu_, addTimeButton_, {partyCodeBox_->bounds().right() - addTimeButton_->width() / 2, y});
}

void PartyPanel::addStartButtonRow(float y) {
    const Vec2 middle{width() / 2, y};
    const float buttonWidth = 0.6f * width();
    startButton_ = makeWideButton({"party_startbtn.png", "party_starticon.png", "party_startline.png", buttonWidth},
                                  "START NOW", startPartySelector);
    put(*buttonMenu_, startButton_, middle);
    // This button is always hidden, but kept for later features.
    put(*buttonMenu_,
        makeWideButton({"party_fbbtn.png", "party_fbicon.png", "pc_fbline.png", buttonWidth}, "INVITE MORE", {}),
        middle)
        ->setVisible(false);

    waitingForAdminBar_ = put(*this, makeColorRectangle(kWaitingBar, {0.9f * width(), 45}), middle);
    const auto notice = makeLabel("WAITING FOR ADMIN TO START THE PARTY", fonts::kBold, 24, palette::kInk);
    shrinkToWidth(*putInCenter(*waitingForAdminBar_, notice), waitingForAdminBar_->width() - 2 * kGap);

    chatButton_ = makeButton("chatbtn.png", chatButtonCallback);
    // Puts the left edge of the button at the left edge of the screen, provided that the panel is
    // centered on it. With a screen width of 720 and a button width of 80, the offset is -320, so
    // the button's center is 40 from the edge. The position is kept because
    // turnChatExcalmationOff() must restore it after a bounce.
    chatButtonPosition_ = waitingForAdminBar_->position() + Vec2{(chatButton_->width() - visibleSize().width) / 2, 62};
    put(*buttonMenu_, chatButton_, chatButtonPosition_);
    chatAlertMark_ = put(*chatButton_, makeSprite("chatalert.png"), chatButton_->at(0.8f, 0.8f));
    chatAlertMark_->setVisible(false);
}

void PartyPanel::refresh(std::int64_t secondsUntilStart) {
    if (!currentGame()) return;
    nameBox_->SetPartyNameLogic();
    partyCodeLabel_->setString(currentGame()->getPartyCode());
    shrinkToWidth(*partyCodeLabel_, 0.9f * partyCodeBox_->width());
    // Must run before showCountdown(), whose layout depends on whether the "+1 MIN" button and the
    // check box are visible.
    showPartyAdminElements(currentGame()->isPartyAdmin(), secondsUntilStart > 0);
    showCountdown(secondsUntilStart);
    // A visible mark means that the button is already bouncing, so the animation is not started
    // again on each refresh.
    if (controller().chat().hasPendingMessages() && !chatAlertMark_->isVisible()) animateChatButton();
}

void PartyPanel::showPartyAdminElements(bool isAdmin, bool hasTime) {
    nameBox_->setEditable(isAdmin);
    publishNearbyCheckBox_->setVisible(isAdmin);
    waitingForAdminBar_->setVisible(!isAdmin);
    setAvailable(*startButton_, isAdmin);
    setAvailable(*addTimeButton_, isAdmin && hasTime);
}

void PartyPanel::showCountdown(std::int64_t secondsUntilStart) {
    // The two conditions are exact opposites, so either the notice or the three countdown labels
    // are visible. At 0 or below, it is the notice.
    waitingForPlayersLabel_->setVisible(secondsUntilStart < 1);
    for (const auto& label : {countdownPrefixLabel_, countdownSecondsLabel_, countdownSuffixLabel_})
        label->setVisible(secondsUntilStart >= 1);
    showSecondsUntilStart(secondsUntilStart);
    updateTimeLabelPos();
}

void PartyPanel::showSecondsUntilStart(std::int64_t secondsUntilStart) {
    // A late tick can give a negative number, which is shown as 0.
    countdownSecondsLabel_->setString(std::to_string(std::max<std::int64_t>(secondsUntilStart, 0)));
}

// Places the labels of the text "STARTING IN 30 SECONDS". The number gets a fixed width, so that the words do not move
// when the number changes. If the button "+1 MIN" is visible, the text is placed to the left of the button.
void PartyPanel::updateTimeLabelPos() {
    constexpr float kNumberRoom = 70;
    const Rect row = partyCodeBox_->bounds();
    const float right = addTimeButton_->isVisible() ? addTimeButton_->bounds().x - kGap : row.right();
    // Centers the whole text in the free part of the row. With a row from 0 to 500, a button that
    // starts at 400, and words 130 and 100 wide, right is 390 and left is (390 - 130 - 70 - 100) /
    // 2 = 45.
    const float left =
        (row.x + right - countdownPrefixLabel_->width() - kNumberRoom - countdownSuffixLabel_->width()) / 2;
    countdownPrefixLabel_->setX(left + countdownPrefixLabel_->width() / 2);
    moveBeside(*countdownPrefixLabel_, *countdownSuffixLabel_, Side::Right, kNumberRoom);
    countdownSecondsLabel_->setX(countdownPrefixLabel_->bounds().right() + kNumberRoom / 2 - 2);

    // Without the check box there is an empty row above, so the text moves up by 33, half the
    // distance between the two rows.
    const float y = addTimeButton_->y() + (publishNearbyCheckBox_->isVisible() ? 0 : kRowHeight / 2);
    for (const auto& label :
         {countdownPrefixLabel_, countdownSecondsLabel_, countdownSuffixLabel_, waitingForPlayersLabel_})
        label->setY(y);
}

// Starts or stops publishing the party nearby. If the player removes the check mark, this function sets it again,
// because it must stay until the nearby service has stopped publishing.
void PartyPanel::nearByCheckbox(bool ticked) {
    if (ticked) {
        controller().dialogs().showMessageDialogWithTimeout(POPUP_TYPE::Message, "Publishing for Nearby ...", 2);
        controller().nearbyPartyDiscovery().nearbyActions(NEARBY_ACTIONS::Publish);
    } else {
        publishNearbyCheckBox_->setChecked(true);
        controller().nearbyPartyDiscovery().nearbyActions(NEARBY_ACTIONS::StopPublish);
    }
}

void PartyPanel::setNearbyCheckBox(bool ticked) { publishNearbyCheckBox_->setChecked(ticked); }

void PartyPanel::animateChatButton() {
    // Removes a bounce that is already running, so that two do not overlap, and starts the new one
    // from the fixed position.
    turnChatExcalmationOff();
    chatButton_->run(repeatForever(bounce()));
    chatAlertMark_->setVisible(true);
}

void PartyPanel::turnChatExcalmationOff() {
    chatButton_->stopActions();
    // The bounce may have been stopped halfway, which would leave the button displaced.
    chatButton_->setPosition(chatButtonPosition_);
    chatAlertMark_->setVisible(false);
}

void PartyPanel::onShareClosed() {
    // beginSharing() disables just the tapped button, and which one that was is not stored. Both
    // are enabled, which changes nothing for the other.
    shareButton_->setEnabled(true);
    whatsAppButton_->setEnabled(true);
}

}  // namespace lobby
