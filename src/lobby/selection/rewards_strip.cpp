/*
 * Builds the strip with the two buttons for free energy and slides it between its place above the
 * screen and its place at the top. There is no flag for open or closed: the strip's y is compared
 * with hiddenY(). Taps on the buttons go to the controller, which opens a dialog or plays the
 * video, while the configuration decides which of the two buttons are shown.
 */
#include "lobby/selection/rewards_strip.h"

#include "controller/base/game_config.h"
#include "controller/base/own_player.h"
#include "controller/economy/ads.h"
#include "controller/economy/store.h"
#include "controller/flow/navigation.h"
#include "controller/overlays/dialogs.h"
#include "controller/overlays/panels.h"
#include "lobby/lobby_kit.h"
#include "lobby/selection/top_bar.h"

using namespace engine;

namespace lobby {
namespace {

constexpr float kSlideSeconds = 0.5f;

// The y at which the strip's lower edge touches the top of the screen, so that nothing of it can
// be seen.
float hiddenY() { return visibleSize().height; }

// Only players logged in with Facebook get the invitation dialog. The others get the login dialog,
// once the open layers have been closed.
void freeEnergyButtonCallback() {
    if (!controller().navigation().checkOnlineOrShowRetryDialog()) return;
    if (controller().me().isLoggedInViaFacebook()) {
        settings().setBool(keys::kFreeEnergyClicked, true);
        controller().store().setFreeEnergyPopupSource(kHomeScreen);
        controller().dialogs().showGetEnergyByInviteLayer();
    } else {
        controller().panels().hideAnyOpenLayers();
        controller().store().setLoginPopupSource("free energy popup");
        controller().dialogs().showloginDialog(true, "");
    }
}

void rewardedVideoButtonSelector(MenuItem& button) {
    if (!controller().navigation().checkOnlineOrShowRetryDialog()) return;
    // A second tap must not start the video again. The button stays disabled until
    // enableRewardedVideoButton() is called.
    button.setEnabled(false);
    controller().ads().playLoadedRewardVideo();
}

Ref<Node> makeFace(const char* board, const char* caption, const char* icon, float margin) {
    const auto face = makeNineSliceFromFile(board, {0.35f * visibleSize().width, 0});
    putLeftAligned(*face, Sprite::fromFile(caption), {margin, face->height() / 2});
    const auto sign = Sprite::fromFile(icon);
    put(*face, sign, {face->width() - sign->width() / 2 - margin, face->height() / 2});
    return face;
}

}  // namespace

RewardsStrip::RewardsStrip() {
    setContentSize(put(*this, TopBar::makeBackground())->contentSize());
    hideWithoutAnimation();
    acceptTouches();

    freeEnergyButton_ = makeButton(makeFace("invitefriendsfreechips_btn.png", "invitefriendsfreechips_text.png",
                                            "invitefriendsfreechips_icon.png", 20),
                                   freeEnergyButtonCallback);
    const auto ready =
        makeFace("watchvideofreechips_btn.png", "freeenergy_active.png", "watchvideofreechips_icon.png", 10);
    const auto waiting = makeFace("watchvideofreechips_disabled_btn.png", "freeenergy_disabled.png",
                                  "watchvideofreechips_disabled_icon.png.png", 10);
    videoButton_ = create<MenuItem>(ready, nullptr, waiting, rewardedVideoButtonSelector);
    // The `waiting` face is shown as long as the button is disabled, which is also how it starts
    // if no video is loaded yet.
    videoButton_->setEnabled(controller().ads().isRewardedVideoLoaded());
    acceptTouchesOnMenu(*put(*this, create<Menu>(freeEnergyButton_, videoButton_)));

    arrangeButtons(controller().config().getRewardedVideoButtonState(),
                   controller().config().getFreeEnergyButtonState(), 0.13f);
}

void RewardsStrip::acceptTouches() {
    const auto touches = create<TouchListener>();
    touches->swallowsTouches = true;
    // Returning true claims a touch on the strip, so that it doesn't reach what lies below. A
    // touch elsewhere closes an open strip, but isn't claimed and still has its usual effect.
    touches->began = [this](Touch& touch) {
        if (containsPoint(touch.location())) return true;
        if (y() < hiddenY()) slideTo(hiddenY());
        return false;
    };
    addListener(touches);
}

void RewardsStrip::freeRewardsButtonSelector() {
    // With a screen 1280 high, a strip 100 high and an inset of 40, y changes between 1280 and
    // 1140. A strip that is still moving is below 1280 and therefore slides out.
    slideTo(y() >= hiddenY() ? hiddenY() - height() - safeAreaTopInset() : hiddenY());
}

void RewardsStrip::hideWithoutAnimation() {
    stopActions();
    setY(hiddenY());
}

void RewardsStrip::slideTo(float y) {
    // A new slide replaces the running one and starts from wherever the strip is now.
    stopActions();
    run(moveTo(kSlideSeconds, {0, y}));
}

void RewardsStrip::configureRewardsButtons(bool video, bool freeEnergy) { arrangeButtons(video, freeEnergy, 0.12f); }

// If only one button is shown, it is centered.
void RewardsStrip::arrangeButtons(bool isVideoShown, bool isFreeEnergyShown, float marginFraction) {
    // With a strip 720 wide, buttons 252 wide and a fraction of 0.12, the centers are at 86.4 +
    // 126 = 212.4 and 720 - 212.4 = 507.6. For a single button `fromEdge` is 360, which is the
    // middle from either side.
    const float fromEdge =
        isVideoShown && isFreeEnergyShown ? marginFraction * width() + videoButton_->width() / 2 : width() / 2;
    videoButton_->setVisible(isVideoShown);
    videoButton_->setPosition({fromEdge, height() / 2});
    setAvailable(*freeEnergyButton_, isFreeEnergyShown);
    freeEnergyButton_->setPosition({width() - fromEdge, height() / 2});
}

}  // namespace lobby
