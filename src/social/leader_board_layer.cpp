/*
 * Shows the leaderboard in a friends view and two global views, all drawn by one list from a
 * shared LeaderboardState. Tabs, the button for the top players and new server data change that
 * state first; the list is then reloaded and, where needed, the bottom bar adjusted. Taps on rows
 * toggle friends in the selection, which the party button sends as a challenge. The order of state
 * first and reload second matters, because rows are looked up by index.
 */
#include "social/leader_board_layer.h"

#include "controller/base/current_screen.h"
#include "controller/base/own_player.h"
#include "controller/game_controller.h"
#include "controller/overlays/dialogs.h"
#include "controller/play/party.h"
#include "controller/social/leaderboards.h"
#include "session/main_app.h"
#include "social/leader_row.h"
#include "social/panel_style.h"

using namespace engine;
using namespace social_style;

namespace {

constexpr float kTabHeight = 90;
constexpr float kBottomBarY = 70;
constexpr float kBottomBarHeight = 100;
// The list starts above the bottom bar, at 70 + 100 = 170. A box of height 1000 therefore leaves
// 1000 - 90 - 170 = 740 for the list.
constexpr float kListY = kBottomBarY + kBottomBarHeight;

// A player who is not in the friend store counts as offline.
bool isOnline(const std::string& playerId) {
    const auto friendRecord = g_mainApp->GetFriendStore().GetFriendByJabberId(playerId);
    return friendRecord && friendRecord->isOnline();
}

Ref<NineSlice> makeButtonPicture(const char* frame) { return makeNineSlice(frame, {kBoxWidth / 2, 0}); }

}  // namespace

LeaderBoardLayer::LeaderBoardLayer() : SlidePanelOf({.motion = Motion::Drop}) {
    const auto box = addBoxBelowTitle(kBoxWidth, kRowYellow, 0);
    put(*this, create<TitleBar>("LEADERBOARD"), {0, height() - TitleBar::kHeight});
    createTabSwitchButtons(*box);
    addLeaderList(*box);
    loadingLabel_ = putInCenter(*box, makeLabel("LOADING...", fonts::kBold, 25, palette::kInk));
    addBottomBar(*box);
}

void LeaderBoardLayer::createTabSwitchButtons(Node& box) {
    const auto switchTab = [this](TabPair::Tab tab) { switchTabToChallenge(tab == TabPair::Tab::Left); };
    tabs_ = put(box, create<TabPair>("FRIENDS", "GLOBAL", Size{kBoxWidth, kTabHeight}, switchTab), box.at(0, 1));
}

void LeaderBoardLayer::addLeaderList(Node& box) {
    // The index is used without a range check, so the list must be reloaded whenever the shown
    // leaders are replaced by others.
    const auto make = [this](int index) {
        return create<LeaderRow>(leaderboardState_, index, isOnline(leaderboardState_.shownLeaders()[index].user));
    };
    const RowList::Callbacks callbacks{
        .rowCount = [this] { return isOpen() ? static_cast<int>(leaderboardState_.shownLeaders().size()) : 0; },
        .rowHeight = [](int) { return LeaderRow::kHeight; },
        .makeRow = make,
        .onRowTapped = [this](int index) { buttonPressed(index); }};
    leaderList_ =
        put(box, create<RowList>(Size{kBoxWidth, box.height() - kTabHeight - kListY}, callbacks), {0, kListY});
}

void LeaderBoardLayer::addBottomBar(Node& box) {
    putFooter(box, kListY);
    // The hint and both buttons share this position, and updateBottomBar decides what is visible.
    const Vec2 middle{kBoxWidth / 2, kBottomBarY + kBottomBarHeight / 2};

    challengeHint_ = put(box, makeLabel("SELECT AND CHALLENGE YOUR FRIENDS", fonts::kBold, 20, palette::kInk), middle);

    challengeButton_ = makeButton(makeButtonPicture("lb_createparty_ebl.png"), [this] { challengePressed(); });
    challengeButton_->setDisabledPicture(makeButtonPicture("lb_createparty_dbl.png"));
    putCaption(*challengeButton_, makeLabel("Create Party", fonts::kBold, 25));
    putButton(box, challengeButton_, middle);

    topPlayersButton_ = makeButton(makeButtonPicture("lb_createparty_ebl.png"), [this] { topPlayerButtonSelector(); });
    putLeftAligned(*topPlayersButton_, makeSprite("yq_lb_btn_trophy.png"),
                   topPlayersButton_->at(0.07f, kButtonFaceCenter));
    topPlayersCaption_ =
        put(*topPlayersButton_, makeLabel("", fonts::kBold, 25), topPlayersButton_->at(0.59f, kButtonFaceCenter));
    putButton(box, topPlayersButton_, middle);
}

// Opens in the friends view with the data already at hand, and then asks for the leaderboard if
// the panel is reopened or the list of players around the own rank is still empty.
void LeaderBoardLayer::onShow(bool isReopened) {
    tabs_->selectTab(TabPair::Tab::Left);
    switchTabToChallenge(true);
    if (isReopened) controller().screen().UnselectMenuItems(menu_tag::kLeaderboard, true);
    if (isReopened || controller().leaderboards().getPlayersAroundList().empty())
        controller().leaderboards().getYarvelGlobalLeaderBoard();
}

void LeaderBoardLayer::onHide() { controller().screen().UnselectMenuItems(menu_tag::kLeaderboard, false); }

// The friends come from the argument, but the global lists are read from the controller. Both must
// be in the state before the reload.
void LeaderBoardLayer::setList(const YarvelLeaderBoardInfo& board) {
    leaderboardState_.setFriends(board.friends, controller().me().myJid());
    fillGlobalLeaderboardData();
    leaderList_->reloadFromTop();
}

void LeaderBoardLayer::updateGlobalLeaderboard() {
    fillGlobalLeaderboardData();
    // The friends view shows none of the new data and is left alone. Otherwise the panel goes to
    // the own ranking, even if the top players were shown.
    if (leaderboardState_.view() != LeaderboardState::View::Friends) switchTabToChallenge(false);
}

void LeaderBoardLayer::fillGlobalLeaderboardData() {
    leaderboardState_.setGlobalLists(controller().leaderboards().getTopPlayersList(),
                                     controller().leaderboards().getPlayersAroundList());
}

void LeaderBoardLayer::updateAvatarForID(const std::string& playerId, const std::string& pictureUrl) {
    // The state keeps the URL for rows that are created later, while the loop updates rows that
    // already exist. An empty URL is not stored, so it cannot replace a known one.
    if (!pictureUrl.empty()) leaderboardState_.setPictureUrl(playerId, pictureUrl);
    for (LeaderRow* row : leaderList_->visibleRows<LeaderRow>()) row->updatePictureOf(playerId, pictureUrl);
}

void LeaderBoardLayer::switchTabToChallenge(bool toFriends) {
    leaderboardState_.switchView(toFriends ? LeaderboardState::View::Friends : LeaderboardState::View::OwnRanking);
    updateLeaderList();
}

void LeaderBoardLayer::topPlayerButtonSelector() {
    leaderboardState_.toggleGlobalView();
    updateLeaderList();
}

void LeaderBoardLayer::updateLeaderList() {
    // The reload goes back to the top, so scrolling to the own row has to come after it.
    leaderList_->reloadFromTop();
    if (leaderboardState_.view() == LeaderboardState::View::OwnRanking) scrollToMainPlayer();
    loadingLabel_->setVisible(leaderboardState_.isLoading());
    updateBottomBar();
}

// Scrolls to the player's own row, and keeps one and a half rows visible below it.
void LeaderBoardLayer::scrollToMainPlayer() {
    // For index 10 this reveals the list down to 12.5 row heights: the own row ends at 11, and 1.5
    // rows follow.
    leaderList_->scrollToReveal((static_cast<float>(leaderboardState_.ownPlayerIndex()) + 2.5f) * LeaderRow::kHeight);
}

void LeaderBoardLayer::updateBottomBar() {
    const bool isFriendsView = leaderboardState_.view() == LeaderboardState::View::Friends;
    challengeHint_->setVisible(isFriendsView && leaderboardState_.selectedFriends().empty());
    challengeButton_->setEnabled(!leaderboardState_.selectedFriends().empty());
    // Reads the enabled state set just above, so the button is hidden rather than greyed out when
    // nobody is selected.
    challengeButton_->setVisible(challengeButton_->isEnabled());
    topPlayersButton_->setVisible(!isFriendsView);
    // The caption names the view that a tap leads to, not the one on display.
    topPlayersCaption_->setString(leaderboardState_.view() == LeaderboardState::View::TopPlayers ? "MY RANKING"
                                                                                                 : "TOP PLAYERS");
}

void LeaderBoardLayer::buttonPressed(int index) {
    playTapSound();
    // The check boxes of the visible rows are updated directly, because a reload would scroll the
    // list back to the top.
    leaderboardState_.toggleSelection(index);
    for (LeaderRow* row : leaderList_->visibleRows<LeaderRow>())
        row->updateCheckBox(leaderboardState_.selectedFriends());
    updateBottomBar();
}

void LeaderBoardLayer::challengePressed() {
    playTapSound();
    // The button is disabled while the selection is empty, so the message is a second guard
    // against a party without players.
    if (leaderboardState_.selectedFriends().empty()) {
        controller().dialogs().showMessageDialogWithTimeout(POPUP_TYPE::Error,
                                                            "Select at least one player to create the party", 2);
    } else {
        controller().party().sendPartyChallenge(leaderboardState_.selectedFriends().ids());
    }
}
