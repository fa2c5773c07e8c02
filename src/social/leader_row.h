#pragma once

#include <string>

#include "social/standings.h"
#include "widgets/kit/lists.h"
#include "widgets/pictures/round_picture.h"

// A player on the leaderboard: the rank on a patch, which is green for a player who is online, picture, name and
// trophies; among friends also the level and a box to tick.
class LeaderRow : public CustomTableViewCell {
public:
    static constexpr float kHeight = 100;

    // Of the leader with this index among those shown.
    LeaderRow(const Standings& standings, int index, bool online);

    void showTick(const SelectedFriends& ticked);
    void updatePictureOf(const std::string& playerId, const std::string& pictureUrl);

private:
    // These two give the x at which they end.
    float addRank(const std::string& rank, bool online, bool wide);
    float addPicture(const std::string& pictureUrl, float left);
    void addName(const YarvelLeaderInfoStruct& leader, bool withLevel, float left, float right);
    void addTrophies(const std::string& count, float x);

    std::string playerId_;
    engine::Ref<RoundPicture> picture_;
    engine::Ref<engine::Sprite> checkBox_;  // null where nobody can be ticked
};
