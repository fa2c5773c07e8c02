/*
 * Builds the login dialog's panel in one pass, either as an offer with a Google button and a
 * reward badge or as a smaller notice with a close button. The title and text are placed from the
 * top, and the buttons from the bottom. Each visible button in the stack returns its upper edge as
 * the base for what comes next, and the illustration fills what remains between. The button
 * handlers are free functions that ask the controller for the current state when pressed.
 */
#include "dialogs/contents/login_pop_up.h"

#include <algorithm>

#include "controller/base/own_player.h"
#include "controller/flow/sign_in.h"
#include "controller/game_controller.h"
#include "controller/social/sharing.h"
#include "protocol/account/config_parts.h"
#include "widgets/kit.h"

using namespace engine;

namespace {

constexpr char kDefaultReward[] = "+20";
constexpr char kConnectedText[] = "Connected";
constexpr float kMargin = 30;

void loginPopupButtonsCallback() {
    // The state is checked again at the press, because the button was enabled or disabled when the
    // dialog was built and the login may have happened since.
    if (!controller().me().isLoggedInViaGoogle()) controller().signIn().doGoogleLogin();
}

void shareViaCallback() { controller().sharing().shareViaImage("source_lobby"); }

Ref<Node> makeRewardBadge(const char* picture, const std::string& reward) {
    const auto badge = makeNineSlice(picture);
    const auto get = put(*badge, makeLabel("Get", fonts::kMedium, 16, {255, 251, 195}), badge->at(0.2f, 0.5f));
    const auto amount = makeLabel(reward.empty() ? kDefaultReward : reward, fonts::kMedium, 20);
    // The amount is shrunk before the energy icon is put beside it, so a long reward does not push
    // the icon away.
    shrinkToWidth(*amount, 0.35f * badge->width());
    putBeside(*get, amount, Side::Right, 10);
    putBeside(*amount, makeSprite("yq_ui_top_energy.png"), Side::Right, 0);
    return badge;
}

Ref<NineSlice> makeGoogleButtonPicture(const char* frame) {
    auto picture = makeNineSlice(frame, {0.62f * visibleSize().width, 0});
    // The insets keep 90 units at the left and 15 at the right from being stretched when the
    // picture is widened to 0.62 of the screen.
    picture->setInsets({.left = 90, .right = 15});
    return picture;
}

// Adds the login button above the height `bottom`. Returns the height of the button's upper edge.
float addGoogleLoginButton(Node& panel, const std::string& reward, float bottom) {
    const bool isConnected = controller().me().isLoggedInViaGoogle();
    const auto item = create<MenuItem>(makeGoogleButtonPicture("btn_google_signin_dark_normal_xhdpi.91.png"),
                                       makeGoogleButtonPicture("btn_google_signin_dark_pressed_xhdpi.9.png"),
                                       loginPopupButtonsCallback);
    item->setEnabled(!isConnected);
    put(*item, makeLabel(isConnected ? kConnectedText : "Login With Google", fonts::kMedium, 22),
        item->at(0.55f, 0.5f));
    const auto badge = makeRewardBadge("yq_ui_login_rewards_google.png", reward);
    // The badge hangs directly under the button, so its height is reserved here. With bottom =
    // 100, a badge of 40 and a button of 80, the centre is at 100 + 30 + 40 + 40 = 210. The badge
    // then covers 130 to 170, and 250 is returned.
    putButton(panel, item, {panel.width() / 2, bottom + kMargin + badge->height() + item->height() / 2});
    putBelow(*item, badge, 0);
    return item->bounds().top();
}

// The button is always hidden, because the game does not offer the Facebook login. It is kept for later features.
void addHiddenFacebookButton(Node& panel, const std::string& reward) {
    const auto button = put(panel, makeSprite("facebook-sign-in-button.png"), panel.at(0.5f, 0.4f));
    const char* caption = controller().me().isLoggedInViaFacebook() ? kConnectedText : "Login With Facebook";
    put(*button, makeLabel(caption, fonts::kMedium, 22), button->at(0.55f, 0.5f));
    put(*button, makeRewardBadge("yq_ui_login_rewards_fb.png", reward), button->at(0.5f, 0.08f));
    // The fixed position of this button is not part of the stack, so it may overlap other elements
    // while it is hidden.
    button->setVisible(false);
}

// Adds the button above the height `bottom`. Returns the height of the button's upper edge.
float addShareButton(Node& panel, float bottom) {
    const auto item = create<MenuItem>(makeSprite("yq_ui_login_share.png"), makeSprite("yq_ui_login_share_pressed.png"),
                                       shareViaCallback);
    putButton(panel, item, {panel.width() / 2, bottom + kMargin / 2 + item->height() / 2});
    return item->bounds().top();
}

void addIllustration(Node& panel, const char* file, float bottom, float top) {
    const auto picture = put(panel, Sprite::fromFile(file), {panel.width() / 2, (bottom + top) / 2});
    // The picture fits a square as high as the free space, but no larger than 1.3 times its own
    // height. For a space of 200 and a picture 120 high, the side is 156. If the text reaches
    // below the buttons, the difference is negative and the side becomes 0.
    const float side = std::clamp(top - bottom, 0.0f, 1.3f * picture->height());
    fitInto(*picture, {side, side});
}

}  // namespace

void LoginPopUp::showLoginPopupButtons(const LoginDetailsStruct* details, bool isInfoOnly, const std::string& text) {
    const float heightShare = isInfoOnly ? 0.45f : 0.67f;
    Node& panel = replacePanel("popopbg.png", {0.86f * visibleSize().width, heightShare * visibleSize().height});

    const auto topBar = makeNineSlice("yq_ui_settings_top.png", {panel.width(), 0});
    // The bar overhangs the panel's upper edge by 0.3 of its own height, as its centre is 0.2
    // below that edge.
    put(panel, topBar, {panel.width() / 2, panel.height() - 0.2f * topBar->height()});
    putInCenter(*topBar, makeLabel("LOGIN", fonts::kBold, 40));
    const auto bottomBar = makeNineSlice("yq_ui_settings_bottom.png", {panel.width(), 0});
    put(panel, bottomBar, {panel.width() / 2, bottomBar->height() / 2});

    const auto mascot = makeSprite("yq_login_yarvel.png");
    put(panel, mascot, {0.4f * mascot->width(), panel.height() + 0.1f * mascot->height()});

    // A given text counts in the notice alone; the offer keeps the fixed sentence.
    const std::string offerText = isInfoOnly && !text.empty() ? text : "Increase energy capacity by +20";
    const auto offerLabel =
        putBelow(*topBar, makeParagraph(offerText, fonts::kBold, 30, palette::kOrangeText, panel.width() - 2 * kMargin),
                 kMargin);

    // The share and login buttons are placed from the bottom up. The illustration gets the remaining space.
    float bottom = bottomBar->height();
    // The share button comes first and so ends up lowest. It depends on the social login and not
    // on isInfoOnly, so the notice can have it too.
    if (controller().me().hasSocialLogin()) bottom = addShareButton(panel, bottom);
    // Without details the reward is empty, and makeRewardBadge then shows kDefaultReward.
    if (!isInfoOnly) bottom = addGoogleLoginButton(panel, details ? details->google_reward_money : "", bottom);
    // The illustration must come after both buttons, when `bottom` has its final value. Its upper
    // limit is the lower edge of the text.
    addIllustration(panel, isInfoOnly ? "login_needed.png" : "login_energy.png", bottom, offerLabel->bounds().y);
    if (isInfoOnly) {
        const auto close = makeButton("cross_btn.png", [this] { dismiss(); });
        putButton(panel, close, panel.at(1, 1) - Vec2{close->width() / 2 + 5, 10}, 1);
    }
    addHiddenFacebookButton(panel, details ? details->facebook_reward_money : "");
}
