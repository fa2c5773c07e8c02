#pragma once

#include <string>

#include "social/leaderboard_state.h"
#include "widgets/kit/lists.h"
#include "widgets/pictures/round_picture.h"

// A row that shows a player on the leaderboard: rank, picture, name and trophies. The background of the rank is green
// if the player is known to be online. In the list of friends, the row also shows the level and, unless it is the
// player's own row, a check box.
class LeaderRow : public CustomTableViewCell {
public:
    static constexpr float kHeight = 100;

    // Shows the player at the position `index` of the current view.
    LeaderRow(const LeaderboardState& leaderboard, int index, bool isOnline);

    void updateCheckBox(const SelectedFriends& selectedFriends);
    void updatePictureOf(const std::string& playerId, const std::string& pictureUrl);

private:
    float addRankAndGetRightEdge(const std::string& rank, bool isOnline, bool hasWideBackground);
    float addPictureAndGetRightEdge(const std::string& pictureUrl, float left);
    void addName(const YarvelLeaderInfoStruct& leader, bool showsLevel, float left, float right);
    void addTrophyCount(const std::string& trophyCount, float centerX);

    std::string playerId_;
    engine::Ref<RoundPicture> playerPicture_;
    engine::Ref<engine::Sprite> checkBox_;  // null if this player cannot be selected
};
