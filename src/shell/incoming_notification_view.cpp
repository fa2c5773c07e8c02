#include "shell/incoming_notification_view.h"

#include <algorithm>

#include "controller/base/current_table.h"
#include "controller/game_controller.h"
#include "controller/overlays/dialogs.h"
#include "widgets/kit.h"
#include "widgets/kit/lid.h"

using namespace engine;

namespace {

constexpr float kSlideSeconds = 0.3f;
constexpr float kGap = 10;
constexpr float kHighestText = 0.25f;  // of the screen's height
// A banner without a time limit gets the same priority as a banner that lasts for this many seconds.
constexpr int kSecondsOfEndless = 1000;
constexpr Color kTextColor{76, 63, 8};

std::int64_t now() { return static_cast<std::int64_t>(currentTime()); }

}  // namespace

IncomingNotificationView::TextColumn IncomingNotificationView::textColumn() const {
    switch (banner_.kind) {
        case Banner::Kind::Text:
        case Banner::Kind::Presence:
            break;
        case Banner::Kind::Challenge:
            return {0.45f, 0.6f};
        case Banner::Kind::Tournament:
            return {0.385f, 0.72f};
        case Banner::Kind::Message: {
            const float left = banner_.pictureUrl.empty() ? 0.03f : 0.32f;
            const float right = banner_.answer ? 0.66f : 0.97f;
            return {(left + right) / 2, right - left};
        }
    }
    return {0.5f, 0.95f};
}

INCOMING_NOTIFICATION_TYPE IncomingNotificationView::type() const {
    return banner_.kind == Banner::Kind::Tournament ? NOTIFICATION_TYPE_TOURNAMENT : NOTIFICATION_TYPE_STANDARD;
}

void IncomingNotificationView::createAndShowPopUp(int zOffset, float yOffset) {
    panel_ = makeNineSlice("unlockedbg.png", {width() - 6, 0});
    panel_->setAnchor({0.5f, 0});
    put(*this, panel_, at(0.5f, 1));
    const TextColumn column = textColumn();
    label_ = makeParagraph(banner_.text, fonts::kMedium, 35, kTextColor, column.width * width() - 6);
    label_->setLineBreakWithoutSpace(true);
    put(*panel_, label_, panel_->at(column.middle, 0));
    fitBannerToText();
    if (banner_.kind == Banner::Kind::Challenge) addChallenger();
    if (banner_.kind == Banner::Kind::Message) addPicture();
    if (banner_.answer) showPositiveNegativeButtons();

    mainLayer()->addChild(this, type() - zOffset);
    adjustPosition(yOffset);
    leaveAfter(banner_.seconds);
}

void IncomingNotificationView::leaveAfter(int ttl) {
    setTimeToLive(ttl);
    unschedule(&IncomingNotificationView::removeDialog);
    if (ttl > 0) scheduleOnce(&IncomingNotificationView::removeDialog, static_cast<float>(ttl));
}

void IncomingNotificationView::fitBannerToText() {
    shrinkToHeight(*label_, kHighestText * height());
    panel_->setContentSize({panel_->width(), std::max(0.1f * height(), label_->bounds().height + 3 * kGap)});
    // The lower edge of the picture is thicker than the upper edge, so the text is slightly above the center.
    label_->setY(panel_->height() / 2 + 3);
}

void IncomingNotificationView::addChallenger() {
    const auto circle = put(*panel_, makeSprite("circle.png"), panel_->at(0.08f, 0.5f));
    fitInto(*circle, {72, 72});
    challenger_ = put(*panel_, create<RoundPicture>(30, 64), circle->position());
    challenger_->showPlayer(banner_.playerId);
}

void IncomingNotificationView::addPicture() {
    loads_.load(banner_.pictureUrl, [this](Ref<Texture> texture) {
        const auto picture = put(*panel_, Sprite::fromTexture(std::move(texture)), panel_->at(0.17f, 0.5f));
        fitInto(*picture, {0.3f * panel_->width(), panel_->height() - 2 * kGap});
    });
}

void IncomingNotificationView::showPositiveNegativeButtons() {
    if (banner_.kind == Banner::Kind::Message) return addInviteButton();
    const auto accept = makeButton(makeNineSlice("acceptbtn.png"), [this] { positiveNegativePressed(true); });
    const auto decline = makeButton(makeNineSlice("declinebtn.png"), [this] { positiveNegativePressed(false); });
    decline->setPosition({panel_->width() - decline->width() / 2 - kGap, panel_->height() / 2});
    placeBeside(*decline, *accept, Side::Left, kGap);
    panel_->addChild(create<Menu>(accept, decline));
}

void IncomingNotificationView::addInviteButton() {
    const auto invite =
        makeButton(makeNineSlice("lb_createparty_ebl.png", {0.3f * panel_->width(), 0}), [this] { buttonPressed(); });
    putInMiddle(*invite, makeLabel("INVITE", fonts::kBold, 25));
    putButton(*panel_, invite, panel_->at(0.83f, 0.5f));
}

void IncomingNotificationView::updateNotification(const Banner& banner) {
    banner_ = banner;
    if (challenger_) challenger_->showPlayer(banner.playerId);
    label_->setString(banner.text);
    fitBannerToText();
    leaveAfter(banner.seconds);
}

void IncomingNotificationView::updatePlayerPicture(const std::string& url) {
    if (challenger_) challenger_->renew(banner_.playerId, url, "IncomingNotificationView::updatePlayerPicture");
}

void IncomingNotificationView::adjustPosition(float yOffset) {
    panel_->stopActions();
    slide_ = panel_->run(moveTo(kSlideSeconds, {width() / 2, height() - panel_->height() - yOffset}));
}

void IncomingNotificationView::setTimeToLive(int ttl) { deadline_ = now() + ttl + (ttl < 0 ? kSecondsOfEndless : 0); }

// Ignores taps while the banner moves, because the player may have meant to tap what was there before the banner.
//
// Removes the banner before calling the handler. So the player cannot answer twice, and the banner does not appear
// again if the answer changes the scene.
void IncomingNotificationView::positiveNegativePressed(bool accepted) {
    if (going_ || slide_.isRunning()) return;
    const Ref<IncomingNotificationView> kept = this;
    removeDialog();
    if (banner_.answer) banner_.answer(accepted);
}

void IncomingNotificationView::buttonPressed() {
    const auto onAnswer = [answer = banner_.answer, banner = Weak(this)](bool yes) {
        if (!yes) return;
        if (banner) banner->removeDialog();
        answer(true);
    };
    controller().dialogs().confirm(
        POPUP_TYPE::Message,
        "Are you sure you want to create a new private game with your friend and leave the current game ??", "Yes",
        "No", onAnswer, controller().table().presence());
}

void IncomingNotificationView::removeDialog() {
    if (std::exchange(going_, true)) return;
    unschedule(&IncomingNotificationView::removeDialog);
    panel_->stopActions();
    if (banner_.answer) shieldPlace();
    panel_->run(moveTo(kSlideSeconds, at(0.5f, 1)));
    run(sequence(wait(kFirstMoments), call([this] { removeFromParent(); })));
    tellManager();
}

// Blocks touches in the banner's area while the banner slides out. Otherwise a second tap on the banner would hit
// whatever is behind it.
void IncomingNotificationView::shieldPlace() {
    const Rect place = panel_->bounds();
    const auto shield = put(*this, create<Node>(), {place.x, place.y});
    shield->setContentSize({place.width, place.height});
    swallowTouches(*shield)->began = [](Touch& touch) { return touch.target().covers(touch.location()); };
}

void IncomingNotificationView::leave() {
    setPersistance(true);
    tellManager();
    Layer::leave();
}

void IncomingNotificationView::tellManager() {
    if (const RemoveCallback callback = std::exchange(removeCallback_, nullptr)) callback(*this, persistance_);
}

void IncomingNotificationView::acceptTouchesOnIncomingMessage() { swallowTouches(*panel_); }

std::int64_t IncomingNotificationView::getRemainingTime() const { return deadline_ - now(); }

int IncomingNotificationView::getPriority() const {
    return type() + static_cast<int>(std::max<std::int64_t>(getRemainingTime(), 0));
}
