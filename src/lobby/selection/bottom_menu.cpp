/*
 * Lays out the buttons along the bottom of the game selection page and handles their taps. The
 * constructor creates each button through add, which also records it under its tag, so that
 * deselectMenuItems can later swap its picture. The handlers for the leaderboard, achievements and
 * alerts stop after the retry dialog if there is no connection, while sharing does not check for
 * one.
 */
#include "lobby/selection/bottom_menu.h"

#include "controller/base/own_player.h"
#include "controller/economy/achievements.h"
#include "controller/economy/admin_messages.h"
#include "controller/economy/store.h"
#include "controller/flow/navigation.h"
#include "controller/overlays/dialogs.h"
#include "controller/social/leaderboards.h"
#include "controller/social/sharing.h"
#include "lobby/common/motions.h"
#include "lobby/lobby_kit.h"

using namespace engine;

namespace lobby {
namespace {

// Two pictures belong to each button: "share" gives share.png, or share_pressed.png if pressed.
Ref<Sprite> pictureOf(const std::string& name, bool pressed) {
    return makeSprite(name + (pressed ? "_pressed.png" : ".png"));
}

void shareButtonCallback() {
    quobi::logLine("YARVELQUIZ", "Share button Callback");
    playTapSound();
    quobi::logLine("YARVELQUIZ", "Share button Callback store button case");
    controller().sharing().shareViaImage("source_lobby");
}

void leaderBoardButtonSelector() {
    if (!controller().navigation().checkOnlineOrShowRetryDialog()) return;
    playTapSound();
    if (controller().me().isLoggedInViaFacebook()) return controller().leaderboards().getLeaderBoard(true);
    // The source is set before the dialog opens, so it is already in place when the player logs in
    // from there.
    controller().store().setLoginPopupSource("leaderboard");
    controller().dialogs().showloginDialog(true, "Login To get LeaderBoard");
}

void achievementButtonSelector() {
    if (!controller().navigation().checkOnlineOrShowRetryDialog()) return;
    playTapSound();
    controller().achievements().getAllAchievements(true);
}

}  // namespace

BottomMenu::BottomMenu() {
    // All positions derive from the width of one button. With a width of 100, the outer buttons
    // sit 65 from the edges and the inner ones 180, which leaves a gap of 15 between neighbors.
    const float button = makeSprite("share.png")->width();
    const float outer = 0.65f * button;
    const float inner = outer + 1.15f * button;

    MenuItem& share = add(menu_tag::kShare, "share", outer, shareButtonCallback);
    MenuItem& alerts = add(menu_tag::kAlerts, "alert", inner, [this] { alertButtonSelector(); });
    MenuItem& achievements = add(menu_tag::kAchievements, "achievement", width() - inner, achievementButtonSelector);
    // Hidden, but still recorded under its tag, so deselectMenuItems finds it like the others.
    add(menu_tag::kLeaderboard, "leaderboard", width() - outer, leaderBoardButtonSelector).setVisible(false);

    // Attached to the alerts button, so it moves and scales with it. It must exist before the next
    // line, which uses it without a check.
    alertMark_ = put(alerts, makeSprite("chatalert.png"), alerts.at(0.8f, 0.8f), 1);
    showAlertExcalmation(!controller().adminMessages().allAlertsSeen());

    popIn(share, 0.1f);
    popIn(alerts, 0.2f);
    popIn(achievements, 0.3f);
}

MenuItem& BottomMenu::add(int tag, const char* picture, float x, MenuItem::Handler onTapped) {
    const auto button = create<MenuItem>(pictureOf(picture, false), pictureOf(picture, true), std::move(onTapped));
    // Only the pointer to the name is stored, so the name must outlive the menu. The callers pass
    // string literals, which do.
    buttonsByTag_[tag] = {button, picture};
    return *put(*this, button, {x, roadLayerHeight / 2});
}

void BottomMenu::deselectMenuItems(int tag, bool pressed) {
    const auto found = buttonsByTag_.find(tag);
    // A tag without a button is ignored.
    if (found == buttonsByTag_.end()) return;
    found->second.button->setNormalPicture(pictureOf(found->second.pictureName, pressed));
}

void BottomMenu::alertButtonSelector() {
    // Done before the connection check, so a tap without a connection also counts as having seen
    // the alerts.
    controller().adminMessages().setAllAlertsSeen(true);
    if (!controller().navigation().checkOnlineOrShowRetryDialog()) return;
    playTapSound();
    controller().adminMessages().showAlertLayer();
}

}  // namespace lobby
