#include "shell/incoming_notification_view.h"

#include <algorithm>

#include "controller/base/current_table.h"
#include "controller/game_controller.h"
#include "controller/overlays/dialogs.h"
#include "widgets/kit.h"

using namespace engine;

namespace {

constexpr float kSlideSeconds = 0.3f;
constexpr float kGap = 10;
constexpr float kHighestText = 0.25f;  // of the screen
constexpr int kTournamentSeconds = 10;
constexpr int kSecondsOfEndless = 1000;  // for its priority, a banner without an end counts as one that lasts long
constexpr Color kTextColor{76, 63, 8};

std::int64_t now() { return static_cast<std::int64_t>(currentTime()); }

}  // namespace

void IncomingNotificationView::showIncomingNotification(const std::string& message, int ttl, Place place) {
    createAndShowPopUp(message, {0.5f, 0.95f}, ttl, place);
}

void IncomingNotificationView::showChallengeNotification(const std::string& playerId, const std::string& message,
                                                         const std::string& challengeId, Place place, Answer callback) {
    playerId_ = playerId;
    subject_ = challengeId;
    answer_ = std::move(callback);
    respondToChallenge(message, place);
}

void IncomingNotificationView::respondToChallenge(const std::string& message, Place place) {
    createAndShowPopUp(message, {0.45f, 0.6f}, -1, place);

    const auto circle = put(*banner_, makeSprite("circle.png"), banner_->at(0.08f, 0.5f));
    fitInto(*circle, {72, 72});
    challenger_ = put(*banner_, create<RoundPicture>(30, 64), circle->position());
    challenger_->showPlayer(playerId_);
    showPositiveNegativeButtons();
}

void IncomingNotificationView::showTournamentNotification(const std::string& message, const std::string& entryKey,
                                                          Place place, Answer callback) {
    subject_ = entryKey;
    answer_ = std::move(callback);
    respondToTournamentNotification(message, place);
}

void IncomingNotificationView::respondToTournamentNotification(const std::string& message, Place place) {
    createAndShowPopUp(message, {0.385f, 0.72f}, kTournamentSeconds, place);
    showPositiveNegativeButtons();
}

void IncomingNotificationView::createAndShowPopUp(const std::string& message, TextColumn column, int ttl, Place place) {
    message_ = message;
    banner_ = makeNineSlice("unlockedbg.png", {width() - 6, 0});
    banner_->setAnchor({0.5f, 0});
    put(*this, banner_, at(0.5f, 1));
    label_ = makeParagraph(message, fonts::kMedium, 35, kTextColor, column.width * width() - 6);
    label_->setLineBreakWithoutSpace(true);
    put(*banner_, label_, banner_->at(column.middle, 0));
    fitBannerToText();

    mainLayer()->addChild(this, type_ - place.zOffset);
    adjustPosition(place.yOffset);
    leaveAfter(ttl);
}

void IncomingNotificationView::leaveAfter(int ttl) {
    setTimeToLive(ttl);
    unschedule(&IncomingNotificationView::removeDialog);
    if (ttl > 0) scheduleOnce(&IncomingNotificationView::removeDialog, static_cast<float>(ttl));
}

void IncomingNotificationView::fitBannerToText() {
    shrinkToHeight(*label_, kHighestText * height());
    banner_->setContentSize({banner_->width(), std::max(0.1f * height(), label_->bounds().height + 3 * kGap)});
    label_->setY(banner_->height() / 2 + 3);  // the lower edge is thicker
}

void IncomingNotificationView::showPositiveNegativeButtons() {
    const auto accept = makeButton(makeNineSlice("acceptbtn.png"), [this] { positiveNegativePressed(true); });
    const auto decline = makeButton(makeNineSlice("declinebtn.png"), [this] { positiveNegativePressed(false); });
    decline->setPosition({banner_->width() - decline->width() / 2 - kGap, banner_->height() / 2});
    placeBeside(*decline, *accept, Side::Left, kGap);
    banner_->addChild(create<Menu>(accept, decline));
}

void IncomingNotificationView::updateNotification(const std::string& message, int ttl) {
    message_ = message;
    label_->setString(message);
    fitBannerToText();
    leaveAfter(ttl);
}

void IncomingNotificationView::updatePlayerPicture(const std::string& url) {
    if (challenger_) challenger_->renew(playerId_, url, "IncomingNotificationView::updatePlayerPicture");
}

void IncomingNotificationView::adjustPosition(float yOffset) {
    banner_->stopActions();
    banner_->run(moveTo(kSlideSeconds, {width() / 2, height() - banner_->height() - yOffset}));
}

void IncomingNotificationView::setTimeToLive(int ttl) { deadline_ = now() + ttl + (ttl < 0 ? kSecondsOfEndless : 0); }

// It goes first, so that it cannot be answered twice, and is not kept when the answer changes the scene.
void IncomingNotificationView::positiveNegativePressed(bool accepted) {
    if (going_) return;
    const Ref<IncomingNotificationView> kept = this;
    removeDialog();
    if (answer_) answer_(accepted);
}

void IncomingNotificationView::removeDialog() {
    if (std::exchange(going_, true)) return;
    unschedule(&IncomingNotificationView::removeDialog);
    banner_->stopActions();
    banner_->run(sequence(moveTo(kSlideSeconds, at(0.5f, 1)), call([this] { removeFromParent(); })));
    tellManager();
}

void IncomingNotificationView::leave() {
    loads_.cancelAll();
    setPersistance(true);
    tellManager();
    Layer::leave();
}

void IncomingNotificationView::tellManager() {
    if (const RemoveCallback callback = std::exchange(removeCallback_, nullptr)) callback(*this, persistance_);
}

void IncomingNotificationView::showIncomingNotificationWithCallBack(const std::string& message, int ttl, Place place,
                                                                    const std::string& imageUrl, Answer callback) {
    answer_ = std::move(callback);
    const float left = imageUrl.empty() ? 0.03f : 0.32f;
    const float right = answer_ ? 0.66f : 0.97f;
    createAndShowPopUp(message, {(left + right) / 2, right - left}, ttl, place);
    addPicture(imageUrl);
    if (answer_) addInviteButton(0.83f);
}

void IncomingNotificationView::addPicture(const std::string& imageUrl) {
    loads_.load(imageUrl, [this](Ref<Texture> texture) {
        const auto picture = put(*banner_, Sprite::fromTexture(std::move(texture)), banner_->at(0.17f, 0.5f));
        fitInto(*picture, {0.3f * banner_->width(), banner_->height() - 2 * kGap});
    });
}

void IncomingNotificationView::addInviteButton(float across) {
    const auto invite =
        makeButton(makeNineSlice("lb_createparty_ebl.png", {0.3f * banner_->width(), 0}), [this] { buttonPressed(); });
    putInMiddle(*invite, makeLabel("INVITE", fonts::kBold, 25));
    putButton(*banner_, invite, banner_->at(across, 0.5f));
}

void IncomingNotificationView::buttonPressed() {
    const auto onAnswer = [answer = answer_, banner = Weak(this)](bool yes) {
        if (!yes) return;
        if (banner) banner->removeDialog();
        answer(true);
    };
    controller().dialogs().confirm(
        POPUP_TYPE::Message,
        "Are you sure you want to create a new private game with your friend and leave the current game ??", "Yes",
        "No", onAnswer, controller().table().presence());
}

void IncomingNotificationView::acceptTouchesOnIncomingMessage() { swallowTouches(*banner_); }

std::int64_t IncomingNotificationView::getRemainingTime() const { return deadline_ - now(); }

int IncomingNotificationView::getPriority() const {
    return type_ + static_cast<int>(std::max<std::int64_t>(getRemainingTime(), 0));
}
