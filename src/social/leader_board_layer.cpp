#include "social/leader_board_layer.h"

#include "controller/base/current_screen.h"
#include "controller/base/own_player.h"
#include "controller/game_controller.h"
#include "controller/overlays/dialogs.h"
#include "controller/play/party.h"
#include "controller/social/leaderboards.h"
#include "session/main_app.h"
#include "social/leader_row.h"
#include "social/panel_look.h"

using namespace engine;
using namespace social_look;

namespace {

constexpr float kTabHeight = 90;
constexpr float kBarY = 70;
constexpr float kBarHeight = 100;
constexpr float kListY = kBarY + kBarHeight;

bool isOnline(const std::string& playerId) {
    const auto known = g_mainApp->GetFriendStore().GetFriendByJabberId(playerId);
    return known && known->isOnline();
}

Ref<NineSlice> makeButtonPicture(const char* frame) { return makeNineSlice(frame, {kBoxWidth / 2, 0}); }

}  // namespace

LeaderBoardLayer::LeaderBoardLayer() : SlidePanelOf({.motion = Motion::Drop}) {
    const auto box = putBoxUnderTitle(kBoxWidth, kRowYellow, 0);
    put(*this, create<TitleBar>("LEADERBOARD"), {0, height() - TitleBar::kHeight});
    createTabSwitchButtons(*box);
    addList(*box);
    loadingLabel_ = putInMiddle(*box, makeLabel("LOADING...", fonts::kBold, 25, palette::kInk));
    addBottomBar(*box);
}

void LeaderBoardLayer::createTabSwitchButtons(Node& box) {
    const auto switchTab = [this](TabPair::Tab tab) { switchTabToChallenge(tab == TabPair::Tab::Left); };
    tabs_ = put(box, create<TabPair>("FRIENDS", "GLOBAL", Size{kBoxWidth, kTabHeight}, switchTab), box.at(0, 1));
}

void LeaderBoardLayer::addList(Node& box) {
    const auto make = [this](int index) {
        return create<LeaderRow>(standings_, index, isOnline(standings_.shown()[index].user));
    };
    const RowList::Rows rows{.count = [this] { return isOpen() ? static_cast<int>(standings_.shown().size()) : 0; },
                             .height = [](int) { return LeaderRow::kHeight; },
                             .make = make,
                             .touched = [this](int index) { buttonPressed(index); }};
    list_ = put(box, create<RowList>(Size{kBoxWidth, box.height() - kTabHeight - kListY}, rows), {0, kListY});
}

void LeaderBoardLayer::addBottomBar(Node& box) {
    putFoot(box, kListY);
    const Vec2 middle{kBoxWidth / 2, kBarY + kBarHeight / 2};

    hint_ = put(box, makeLabel("SELECT AND CHALLENGE YOUR FRIENDS", fonts::kBold, 20, palette::kInk), middle);

    challengeButton_ = makeButton(makeButtonPicture("lb_createparty_ebl.png"), [this] { challengePressed(); });
    challengeButton_->setDisabledPicture(makeButtonPicture("lb_createparty_dbl.png"));
    putOnFace(*challengeButton_, makeLabel("Create Party", fonts::kBold, 25));
    putButton(box, challengeButton_, middle);

    topPlayersButton_ = makeButton(makeButtonPicture("lb_createparty_ebl.png"), [this] { topPlayerButtonSelector(); });
    putFromLeft(*topPlayersButton_, makeSprite("yq_lb_btn_trophy.png"), topPlayersButton_->at(0.07f, kFaceMiddle));
    topPlayersCaption_ =
        put(*topPlayersButton_, makeLabel("", fonts::kBold, 25), topPlayersButton_->at(0.59f, kFaceMiddle));
    putButton(box, topPlayersButton_, middle);
}

void LeaderBoardLayer::showing(bool again) {
    tabs_->select(TabPair::Tab::Left);
    switchTabToChallenge(true);
    if (again) controller().screen().UnselectMenuItems(menu_tag::kLeaderboard, true);
    if (again || controller().leaderboards().getPlayersAroundList().empty())
        controller().leaderboards().getYarvelGlobalLeaderBoard();
}

void LeaderBoardLayer::hiding() { controller().screen().UnselectMenuItems(menu_tag::kLeaderboard, false); }

void LeaderBoardLayer::setList(const YarvelLeaderBoardInfo& board) {
    standings_.setFriends(board.leaders, controller().me().myJid());
    fillGlobalLeaderboardData();
    list_->reload();
}

void LeaderBoardLayer::updateGlobalLeaderboard() {
    fillGlobalLeaderboardData();
    if (standings_.view() != Standings::View::Friends) switchTabToChallenge(false);
}

void LeaderBoardLayer::fillGlobalLeaderboardData() {
    standings_.setGlobal(controller().leaderboards().getTopPlayersList(),
                         controller().leaderboards().getPlayersAroundList());
}

void LeaderBoardLayer::updateAvatarForID(const std::string& playerId, const std::string& pictureUrl) {
    if (!pictureUrl.empty()) standings_.setPicture(playerId, pictureUrl);
    for (LeaderRow* row : list_->rowsInView<LeaderRow>()) row->updatePictureOf(playerId, pictureUrl);
}

void LeaderBoardLayer::switchTabToChallenge(bool toFriends) {
    standings_.show(toFriends ? Standings::View::Friends : Standings::View::OwnRanking);
    showStandings();
}

void LeaderBoardLayer::topPlayerButtonSelector() {
    standings_.toggleGlobalView();
    showStandings();
}

void LeaderBoardLayer::showStandings() {
    list_->reload();
    if (standings_.view() == Standings::View::OwnRanking) scrollToMainPlayer();
    loadingLabel_->setVisible(standings_.isLoading());
    showBottomBar();
}

// Scrolls to the player's own row, and keeps one and a half rows visible below it.
void LeaderBoardLayer::scrollToMainPlayer() {
    list_->glideToShow((static_cast<float>(standings_.placeOfPlayer()) + 2.5f) * LeaderRow::kHeight);
}

void LeaderBoardLayer::showBottomBar() {
    const bool amongFriends = standings_.view() == Standings::View::Friends;
    hint_->setVisible(amongFriends && standings_.ticked().empty());
    challengeButton_->setEnabled(!standings_.ticked().empty());
    challengeButton_->setVisible(challengeButton_->isEnabled());
    topPlayersButton_->setVisible(!amongFriends);
    topPlayersCaption_->setString(standings_.view() == Standings::View::TopPlayers ? "MY RANKING" : "TOP PLAYERS");
}

void LeaderBoardLayer::buttonPressed(int index) {
    playTapSound();
    standings_.toggleTick(index);
    for (LeaderRow* row : list_->rowsInView<LeaderRow>()) row->showTick(standings_.ticked());
    showBottomBar();
}

void LeaderBoardLayer::challengePressed() {
    playTapSound();
    if (standings_.ticked().empty()) {
        controller().dialogs().showMessageDialogWithTimeout(POPUP_TYPE::Error,
                                                            "Select at least one player to create the party", 2);
    } else {
        controller().party().sendPartyChallenge(standings_.ticked().ids());
    }
}
