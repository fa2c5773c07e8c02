#pragma once

#include <string>

#include "controller/screens/panel.h"
#include "social/row_list.h"
#include "social/standings.h"
#include "widgets/panels/slide_panel.h"
#include "widgets/panels/tab_pair.h"

// The leaderboard panel. The first tab lists the player's friends, who can be selected and invited to a new party. The
// second tab lists players around the player's own rank, or the top players. The panel shows copies of the controller's
// lists. Each time it opens, it shows the friends and nobody is selected.
class LeaderBoardLayer : public SlidePanelOf<LeaderBoardPanel> {
public:
    static engine::Ref<LeaderBoardLayer> createLeaderBoard() { return engine::create<LeaderBoardLayer>(); }

    LeaderBoardLayer();

    void setList(const YarvelLeaderBoardInfo& board) override;
    void updateGlobalLeaderboard() override;
    void updateAvatarForID(const std::string& playerId, const std::string& pictureUrl) override;
    void reload() override { list_->refresh(); }

private:
    void createTabSwitchButtons(engine::Node& box);
    void addList(engine::Node& box);
    void addBottomBar(engine::Node& box);

    void showing(bool again) override;
    void hiding() override;
    void hidden() override { list_->reload(); }

    void fillGlobalLeaderboardData();
    void switchTabToChallenge(bool toFriends);
    void topPlayerButtonSelector();
    void showStandings();
    void scrollToMainPlayer();
    void showBottomBar();

    void buttonPressed(int index);
    void challengePressed();

    Standings standings_;

    engine::Ref<TabPair> tabs_;
    engine::Ref<RowList> list_;
    engine::Ref<engine::Node> loadingLabel_;
    // Only one of the next three nodes is visible at a time.
    engine::Ref<engine::Node> hint_;
    engine::Ref<engine::MenuItem> challengeButton_;
    engine::Ref<engine::MenuItem> topPlayersButton_;
    engine::Ref<QuobiLabel> topPlayersCaption_;
};
