/*
 * Creates a row of tagged buttons at road height and connects each to its action in the
 * controller. Buttons are kept in mainMenuItems_ by tag, which lets deselectMenuItems change the
 * look of one without knowing its position. The alert mark starts out according to the
 * controller's record of seen alerts and goes away as soon as the alerts button is tapped.
 */
#include "lobby/selection/bottom_row.h"

#include "lobby/common/motions.h"
#include "lobby/lobby_kit.h"

using namespace engine;

namespace lobby {
namespace {

Ref<Sprite> pictureOf(const std::string& name, bool pressed) {
    return makeSprite(name + (pressed ? "_pressed.png" : ".png"));
}

void shareButtonCallback() {
    quobi::logLine("YARVELQUIZ", "Share button Callback");
    playTapSound();
    quobi::logLine("YARVELQUIZ", "Share button Callback store button case");
    controller().shareViaImage("source_lobby");
}

void leaderBoardButtonSelector() {
    if (!controller().requireOnline()) return;
    playTapSound();
    // A player logged in via Facebook gets the leaderboard at once. Anyone else gets the login
    // dialog.
    if (GameController::isLoggedInViaFacebook()) return controller().getLeaderBoard(true);
    controller().setLoginPopupSource("leaderboard");
    controller().showloginDialog(true, "Login To get LeaderBoard");
}

void achievementButtonSelector() {
    if (!controller().requireOnline()) return;
    playTapSound();
    controller().getAllAchievements(true);
}

}  // namespace

BottomRow::BottomRow() {
    const float button = makeSprite("share.png")->width();
    const float outer = 0.65f * button;
    // The right half mirrors the left. In a row 640 wide with buttons of 100, the centers are at
    // 65, 180, 460 and 575.
    const float inner = outer + 1.15f * button;

    MenuItem& share = add(menu_tag::kShare, "share", outer, shareButtonCallback);
    MenuItem& alerts = add(menu_tag::kAlerts, "alert", inner, [this] { alertButtonSelector(); });
    MenuItem& achievements = add(menu_tag::kAchievements, "achievement", width() - inner, achievementButtonSelector);
    add(menu_tag::kLeaderboard, "leaderboard", width() - outer, leaderBoardButtonSelector).setVisible(false);

    alertMark_ = put(alerts, makeSprite("chatalert.png"), alerts.at(0.8f, 0.8f), 1);
    // Needs alertMark_ from the line above, because showAlertExcalmation uses it without a check.
    showAlertExcalmation(!controller().allAlertsSeen());

    // The delays grow from left to right, so the visible buttons appear one after another.
    popIn(share, 0.1f);
    popIn(alerts, 0.2f);
    popIn(achievements, 0.3f);
}

MenuItem& BottomRow::add(int tag, const char* picture, float x, MenuItem::Handler whenTapped) {
    const auto button = create<MenuItem>(pictureOf(picture, false), pictureOf(picture, true), std::move(whenTapped));
    // The entry holds its own reference to the button, and an existing entry with the same tag
    // would be replaced. Each tag should therefore be added once.
    mainMenuItems_[tag] = {button, picture};
    return *put(*this, button, {x, roadLayerHeight / 2});
}

void BottomRow::deselectMenuItems(int tag, bool pressed) {
    const auto found = mainMenuItems_.find(tag);
    if (found == mainMenuItems_.end()) return;
    // Replaces the picture shown when no finger is on the button, so the pressed look lasts after
    // the touch has ended.
    found->second.button->setNormalPicture(pictureOf(found->second.picture, pressed));
}

void BottomRow::alertButtonSelector() {
    // The mark disappears and the alerts count as seen even if the connection check below ends the
    // tap.
    showAlertExcalmation(false);
    controller().setAllAlertsSeen(true);
    if (!controller().requireOnline()) return;
    playTapSound();
    controller().showAlertLayer();
}

}  // namespace lobby
