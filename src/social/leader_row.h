#pragma once

#include <string>

#include "social/standings.h"
#include "widgets/kit/lists.h"
#include "widgets/pictures/round_picture.h"

// A row that shows a player on the leaderboard: rank, picture, name and trophies. The background of the rank is green
// if the player is online. In the list of friends, the row also shows the level and a check box.
class LeaderRow : public CustomTableViewCell {
public:
    static constexpr float kHeight = 100;

    // Shows the player at the position `index` of the current view.
    LeaderRow(const Standings& standings, int index, bool online);

    void showTick(const SelectedFriends& ticked);
    void updatePictureOf(const std::string& playerId, const std::string& pictureUrl);

private:
    float addRank(const std::string& rank, bool online, bool wide);
    float addPicture(const std::string& pictureUrl, float left);
    void addName(const YarvelLeaderInfoStruct& leader, bool withLevel, float left, float right);
    void addTrophies(const std::string& count, float x);

    std::string playerId_;
    engine::Ref<RoundPicture> picture_;
    engine::Ref<engine::Sprite> checkBox_;  // null if this player cannot be selected
};
