/*
 * Cycles through the pictures of online friends and handles the tap that asks for the challenge
 * list. While the slideshow runs, a timer calls changeHTHButtonsAvatar(), which asks the
 * controller for the current candidates, moves `shownFriendIndex_` on and requests one picture;
 * showAvatar() puts it into the ring when it arrives. Stopping the slideshow removes the timer,
 * resets the index and cancels downloads together, so no late picture appears on a stopped button.
 */
#include "lobby/selection/head_to_head_button.h"

#include "controller/base/own_player.h"
#include "controller/flow/navigation.h"
#include "controller/overlays/dialogs.h"
#include "controller/social/head_to_head.h"
#include "lobby/common/motions.h"
#include "lobby/lobby_kit.h"
#include "widgets/pictures/round_picture.h"

using namespace engine;

namespace lobby {
namespace {

constexpr float kSecondsPerFriend = 3;
constexpr char kNobody[] = "avtar_1.png";

}  // namespace

HeadToHeadButton::HeadToHeadButton()
    : MenuItem(Sprite::fromFile("headtoheadbtn.png"), [this] { headToHeadButtonSelector(); }) {
    const auto ring = put(*this, makeSprite("player_gl.png"), at(0.5f, 0.5f) + Vec2{0, 6});
    ring->setScale(0.65f);
    friendPicture_ = putInCenter(*ring, create<RoundPicture>(kPortraitRadius, kPortraitSize));
    friendPicture_->show(makeSprite(kNobody));

    onlineBadge_ = put(*this, Sprite::fromFile("headtohead_plate.png"), {width() / 2, 14});
    putInCenter(*onlineBadge_, makeLabel("ONLINE", fonts::kBold, 18));
    onlineBadge_->setVisible(false);
    // Only the scale hides the new button; its visible flag isn't touched here.
    setScale(0);
}

HeadToHeadButton::~HeadToHeadButton() = default;

void HeadToHeadButton::AnimateHTHButton(bool show) {
    // Ends a scaling that is still under way, which would otherwise compete with the one started
    // below.
    stopActions();
    setAvailable(*this, show);
    if (show) {
        startFriendSlideshow();
        run(delayedWobble());
    } else {
        stopFriendSlideshow();
        run(scaleTo(0.2f, 0));
    }
}

void HeadToHeadButton::startFriendSlideshow() {
    stopFriendSlideshow();
    schedule(&HeadToHeadButton::changeHTHButtonsAvatar, kSecondsPerFriend);
}

void HeadToHeadButton::stopFriendSlideshow() {
    unschedule(&HeadToHeadButton::changeHTHButtonsAvatar);
    shownFriendIndex_ = -1;
    avatarDownloads_.cancelAll();
}

void HeadToHeadButton::changeHTHButtonsAvatar() {
    const auto candidates = controller().headToHead().getHTHbuttonAssetVector();
    const int count = static_cast<int>(candidates.size());
    onlineBadge_->setVisible(count > 0);
    // Starting from -1, three friends give 0, 1, 2, 0. The list can shrink between ticks, and the
    // remainder keeps the index valid: after index 4, a list of two gives 5 % 2 = 1.
    if (count > 0) shownFriendIndex_ = (shownFriendIndex_ + 1) % count;

    const std::string url = count > 0 ? candidates[shownFriendIndex_].pictureUrl : "";
    if (url.empty()) return friendPicture_->show(makeSprite(kNobody));
    // With a single friend, the same picture is set on each tick, so the pulse and the fade are
    // left out.
    avatarDownloads_.loadPlayerPicture(
        url, [this, count](Ref<Texture> picture) { showAvatar(std::move(picture), count > 1); });
}

void HeadToHeadButton::showAvatar(Ref<Texture> picture, bool isAnimated) {
    const auto avatar = Sprite::fromTexture(std::move(picture));
    friendPicture_->show(avatar);
    if (!isAnimated) return;
    run(sequence(scaleTo(0.1f, 1.1f), scaleTo(0.1f, 1)));
    avatar->setOpacity(0);
    avatar->run(fadeIn(0.2f));
}

// Disables the button after requesting the list of friends. The button is enabled again at the latest when the list
// closes or the request fails.
void HeadToHeadButton::headToHeadButtonSelector() {
    if (!controller().navigation().checkOnlineOrShowRetryDialog()) return;
    playTapSound();
    if (!controller().me().isLoggedInViaFacebook()) {
        return controller().dialogs().showloginDialog(true, "Login To Challenge Your Friends");
    }
    controller().headToHead().sendHeadToHeadChallengeList(false);
    setEnabled(false);
}

}  // namespace lobby
