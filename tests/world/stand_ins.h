#pragma once

#include <memory>
#include <string>
#include <vector>

#include "controller/screens/banner_board.h"
#include "controller/screens/dialog.h"
#include "controller/screens/panel.h"
#include "protocol/social/leaderboards.h"
#include "table/yarvel_animations.h"

class BannerBoard;
struct ScreenFactory;

// Screens that show nothing and take notes. Of the real ones they do only what the controller relies on: the scenes
// register, say that they are ready and clear away when they leave; the splash reports the network and moves on with
// the configuration; a timed dialog goes by itself. The lobby never moves on to the play scene by itself.
class StandIns {
public:
    StandIns();
    ~StandIns();
    ScreenFactory factory();
    void forget();  // the calls and events so far

    // Every call, oldest first: "lobby.startGame(0)", "play.showOrHideOffLineLayer(1)", "dialog.setMessage(Loading)",
    // "CoinStore.setTapJoyStatus(1)", "banners.show(Anna has joined)", "openWebView(https://...)". Records are left out
    // of the brackets, or stand there as their number of rows.
    std::vector<std::string> calls;
    bool heard(const std::string& call) const { return count(call) > 0; }
    int count(const std::string& call) const;

    // The message of the dialog in that slot; "" when there is none.
    std::string textOf(DialogSlot slot) const;
    std::string buttons() const;                                            // of the open question: "Retry|Cancel"
    void answer(bool positive, DialogSlot slot = DialogSlot::Input) const;  // that question
    void pressOk() const;                                                   // of the dialog with one button

    std::vector<YarvelAnimations> events;  // that the model has sent to either scene
    std::vector<Banner> banners;           // on display; without the blank that the shortening puts first

    // For the test to set.
    bool playShowsResult = false;
    std::string pageAddress;

    // What the panels were given last.
    SharedProducts products;
    std::shared_ptr<AchievementsStruct> achievements;
    LoyaltyBonusStruct bonus;
    std::vector<AlertStruct> alerts;
    std::vector<HeadToHeadLayerInfoStruct> headToHeadRows;
    std::vector<std::string> nearbyParties;
    YarvelLeaderBoardInfo leaderBoard;
    std::vector<GameMessageStruct> chat;

private:
    class Board;
    const std::unique_ptr<Board> board_;
};
