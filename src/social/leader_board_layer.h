#pragma once

#include <string>

#include "controller/screens/panel.h"
#include "social/leaderboard_state.h"
#include "social/row_list.h"
#include "widgets/panels/slide_panel.h"
#include "widgets/panels/tab_pair.h"

// The leaderboard panel. The first tab lists the player's friends, who can be selected and invited to a new party. The
// second tab lists players around the player's own rank, or the top players. Each time it opens, it shows the friends
// and nobody is selected.
class LeaderBoardLayer : public SlidePanelOf<LeaderBoardPanel> {
public:
    static engine::Ref<LeaderBoardLayer> createLeaderBoard() { return engine::create<LeaderBoardLayer>(); }

    LeaderBoardLayer();

    void setList(const YarvelLeaderBoardInfo& board) override;
    void updateGlobalLeaderboard() override;
    void updateAvatarForID(const std::string& playerId, const std::string& pictureUrl) override;
    void reload() override { leaderList_->reloadKeepingScrollPosition(); }

private:
    void createTabSwitchButtons(engine::Node& box);
    void addLeaderList(engine::Node& box);
    void addBottomBar(engine::Node& box);

    void onShow(bool isReopened) override;
    void onHide() override;
    void onHidden() override { leaderList_->reloadFromTop(); }

    void fillGlobalLeaderboardData();
    void switchTabToChallenge(bool toFriends);
    void topPlayerButtonSelector();
    void updateLeaderList();
    void scrollToMainPlayer();
    void updateBottomBar();

    void buttonPressed(int index);
    void challengePressed();

    LeaderboardState leaderboardState_;

    engine::Ref<TabPair> tabs_;
    engine::Ref<RowList> leaderList_;
    engine::Ref<engine::Node> loadingLabel_;
    // Only one of the next three nodes is visible at a time.
    engine::Ref<engine::Node> challengeHint_;
    engine::Ref<engine::MenuItem> challengeButton_;
    engine::Ref<engine::MenuItem> topPlayersButton_;
    engine::Ref<QuobiLabel> topPlayersCaption_;
};
