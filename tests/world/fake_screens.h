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

// Fake screens that show nothing and record how the controller calls them. They imitate only the behavior that the
// controller relies on:
//
// - The scenes register, report when they are ready, and remove their dialogs and panels when they leave.
// - The splash reports the state of the network, and opens the lobby when the configuration has arrived.
// - The lobby never opens the play scene.
class FakeScreens {
public:
    FakeScreens();
    ~FakeScreens();
    ScreenFactory makeScreenFactory();
    void clearRecords();  // Removes the recorded calls and events.

    // All calls, the oldest first: "lobby.startGame(0)", "play.showOrHideOffLineLayer(1)",
    // "dialog.setMessage(Loading)", "CoinStore.setTapJoyStatus(1)", "banners.show(Anna has joined)",
    // "openWebView(https://...)". Arguments that are records are left out, and lists are replaced by their number of
    // rows.
    std::vector<std::string> calls;
    bool wasCalled(const std::string& call) const { return callCount(call) > 0; }
    int callCount(const std::string& call) const;

    // Returns the message of the dialog in this slot, or "" if there is no dialog.
    std::string dialogText(DialogSlot slot) const;
    std::string questionButtons() const;  // for example "Retry|Cancel"
    void answerQuestion(bool isPositive, DialogSlot slot = DialogSlot::Input) const;
    void pressOk() const;  // presses the button of the dialog that has only one

    std::vector<YarvelAnimations> events;  // sent by the table's model to the lobby or the play scene
    std::vector<Banner> banners;           // the visible ones, without the leading space of shortened texts

    // Set by the test.
    bool isResultShown = false;
    std::string pageUrl;

    // The data that the panels received last.
    SharedProducts products;
    std::shared_ptr<AchievementsStruct> achievements;
    LoyaltyBonusStruct bonus;
    std::vector<AlertStruct> alerts;
    std::vector<HeadToHeadLayerInfoStruct> headToHeadRows;
    std::vector<std::string> nearbyParties;
    YarvelLeaderBoardInfo leaderBoard;
    std::vector<GameMessageStruct> chatMessages;

private:
    class FakeBannerBoard;
    const std::unique_ptr<FakeBannerBoard> bannerBoard_;
};
