#include "shell/incoming_notification_view.h"

#include <algorithm>

#include "controller/base/current_table.h"
#include "controller/game_controller.h"
#include "controller/overlays/dialogs.h"
#include "widgets/kit.h"
#include "widgets/kit/fitted_text.h"
#include "widgets/kit/touch_blocker.h"

using namespace engine;

namespace {

constexpr float kSlideSeconds = 0.3f;
constexpr float kGap = 10;
constexpr int kFontSize = 35;
constexpr float kMaxTextHeight = 0.25f;  // of the screen's height
// If the lifetime of a banner is negative, this number is added to it, so that the banner gets a high priority.
constexpr int kUnlimitedPrioritySeconds = 1000;
constexpr Color kTextColor{76, 63, 8};

std::int64_t now() { return static_cast<std::int64_t>(unixTime()); }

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
            const float right = banner_.onAnswered ? 0.66f : 0.97f;
            return {(left + right) / 2, right - left};
        }
    }
    return {0.5f, 0.95f};
}

INCOMING_NOTIFICATION_TYPE IncomingNotificationView::type() const {
    return banner_.kind == Banner::Kind::Tournament ? NOTIFICATION_TYPE_TOURNAMENT : NOTIFICATION_TYPE_STANDARD;
}

void IncomingNotificationView::createAndShowPopUp(int zOffset, float yOffset) {
    background_ = makeNineSlice("unlockedbg.png", {width() - 6, 0});
    background_->setAnchor({0.5f, 0});
    put(*this, background_, at(0.5f, 1));
    textLabel_ = makeParagraph("", fonts::kMedium, kFontSize, kTextColor, 0);
    textLabel_->setLineBreakWithoutSpace(true);
    put(*background_, textLabel_, background_->at(textColumn().centerX, 0));
    showText();
    if (banner_.kind == Banner::Kind::Challenge) addChallengerPicture();
    if (banner_.kind == Banner::Kind::Message) loadMessagePicture();
    if (banner_.onAnswered) showPositiveNegativeButtons();
    acceptTouchesOnIncomingMessage();

    mainLayer()->addChild(this, type() - zOffset);
    adjustPosition(yOffset);
    scheduleRemoval(banner_.seconds);
}

void IncomingNotificationView::scheduleRemoval(int secondsUntilRemoval) {
    setTimeToLive(secondsUntilRemoval);
    unschedule(&IncomingNotificationView::removeDialog);
    if (secondsUntilRemoval > 0)
        scheduleOnce(&IncomingNotificationView::removeDialog, static_cast<float>(secondsUntilRemoval));
}

void IncomingNotificationView::showText() {
    setFittedText(*textLabel_, banner_.text, kFontSize, {textColumn().width * width() - 6, kMaxTextHeight * height()});
    background_->setContentSize(
        {background_->width(), std::max(0.1f * height(), textLabel_->bounds().height + 3 * kGap)});
    // The lower edge of the picture is thicker than the upper edge, so the text is slightly above the center.
    textLabel_->setY(background_->height() / 2 + 3);
}

void IncomingNotificationView::addChallengerPicture() {
    const auto circle = put(*background_, makeSprite("circle.png"), background_->at(0.08f, 0.5f));
    fitInto(*circle, {72, 72});
    challengerPicture_ = put(*background_, create<RoundPicture>(30, 64), circle->position());
    challengerPicture_->showPlayer(banner_.playerId);
}

void IncomingNotificationView::showPositiveNegativeButtons() {
    if (banner_.kind == Banner::Kind::Message) return addInviteButton();
    const auto accept = makeButton(makeNineSlice("acceptbtn.png"), [this] { positiveNegativePressed(true); });
    const auto decline = makeButton(makeNineSlice("declinebtn.png"), [this] { positiveNegativePressed(false); });
    decline->setPosition({background_->width() - decline->width() / 2 - kGap, background_->height() / 2});
    moveBeside(*decline, *accept, Side::Left, kGap);
    background_->addChild(create<Menu>(accept, decline));
}

// Blocks touches on an invitation, because they could press a button of the scene behind it. Also blocks touches on a
// banner that covers an invitation, because they could press the buttons of the invitation. Touches on all other
// banners reach the scene.
void IncomingNotificationView::acceptTouchesOnIncomingMessage() {
    swallowTouches(*background_)->began = [this](Touch& touch) {
        const auto isInvitationAtTouch = [&touch](const Ref<Node>& sibling) {
            const auto* banner = as<IncomingNotificationView>(sibling);
            return banner && banner->banner_.onAnswered && banner->background_->containsPoint(touch.location());
        };
        return background_->containsPoint(touch.location()) &&
               std::ranges::any_of(parent()->children(), isInvitationAtTouch);
    };
}

void IncomingNotificationView::updateNotification(const Banner& banner) {
    banner_ = banner;
    if (challengerPicture_) challengerPicture_->showPlayer(banner.playerId);
    showText();
    scheduleRemoval(banner.seconds);
}

void IncomingNotificationView::updatePlayerPicture(const std::string& url) {
    if (challengerPicture_)
        challengerPicture_->updatePlayerPicture(banner_.playerId, url, "IncomingNotificationView::updatePlayerPicture");
}

void IncomingNotificationView::adjustPosition(float yOffset) {
    background_->stopActions();
    slideAction_ = background_->run(moveTo(kSlideSeconds, {width() / 2, height() - background_->height() - yOffset}));
}

void IncomingNotificationView::setTimeToLive(int ttl) {
    removalUtcSeconds_ = now() + ttl + (ttl < 0 ? kUnlimitedPrioritySeconds : 0);
}

// Ignores taps while the banner moves, because the player may have meant to tap what was there before the banner.
//
// Removes the banner before calling the handler. So the player cannot answer twice, and the banner does not appear
// again if the answer changes the scene.
void IncomingNotificationView::positiveNegativePressed(bool accepted) {
    if (isBeingRemoved_ || slideAction_.isRunning()) return;
    const Ref<IncomingNotificationView> self = this;
    removeDialog();
    if (banner_.onAnswered) banner_.onAnswered(accepted);
}

void IncomingNotificationView::removeDialog() {
    if (std::exchange(isBeingRemoved_, true)) return;
    unschedule(&IncomingNotificationView::removeDialog);
    background_->stopActions();
    if (banner_.onAnswered) blockTouchesDuringRemoval();
    background_->run(moveTo(kSlideSeconds, at(0.5f, 1)));
    run(sequence(wait(kIgnoreTapsSeconds), call([this] { removeFromParent(); })));
    notifyManagerOfRemoval();
}

// Blocks touches in the banner's area until this layer is removed from the scene. Otherwise a second tap on the banner
// would hit whatever is behind it.
void IncomingNotificationView::blockTouchesDuringRemoval() {
    const Rect area = background_->bounds();
    const auto blocker = put(*this, create<Node>(), {area.x, area.y});
    blocker->setContentSize({area.width, area.height});
    swallowTouches(*blocker)->began = [](Touch& touch) { return touch.target().containsPoint(touch.location()); };
}

void IncomingNotificationView::onLeaveStage() {
    setPersistance(true);
    notifyManagerOfRemoval();
    Layer::onLeaveStage();
}

void IncomingNotificationView::notifyManagerOfRemoval() {
    if (const RemoveCallback callback = std::exchange(removeCallback_, nullptr))
        callback(*this, shouldReappearInNextScene_);
}

std::int64_t IncomingNotificationView::getRemainingTime() const { return removalUtcSeconds_ - now(); }

int IncomingNotificationView::getPriority() const {
    return type() + static_cast<int>(std::max<std::int64_t>(getRemainingTime(), 0));
}

void IncomingNotificationView::loadMessagePicture() {
    downloads_.load(banner_.pictureUrl, [this](Ref<Texture> texture) {
        const auto picture = put(*background_, Sprite::fromTexture(std::move(texture)), background_->at(0.17f, 0.5f));
        fitInto(*picture, {0.3f * background_->width(), background_->height() - 2 * kGap});
    });
}

void IncomingNotificationView::addInviteButton() {
    const auto invite = makeButton(makeNineSlice("lb_createparty_ebl.png", {0.3f * background_->width(), 0}),
                                   [this] { buttonPressed(); });
    putInCenter(*invite, makeLabel("INVITE", fonts::kBold, 25));
    putButton(*background_, invite, background_->at(0.83f, 0.5f));
}

void IncomingNotificationView::buttonPressed() {
    const auto onAnswer = [answer = banner_.onAnswered, banner = Weak(this)](bool yes) {
        if (!yes) return;
        if (banner) banner->removeDialog();
        answer(true);
    };
    controller().dialogs().askForConfirmation(
        POPUP_TYPE::Message,
        "Are you sure you want to create a new private game with your friend and leave the current game ??", "Yes",
        "No", onAnswer, controller().table().makeSameTableCheck());
}
