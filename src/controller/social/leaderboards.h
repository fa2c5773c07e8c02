#pragma once

#include <string>
#include <vector>

#include "controller/role.h"
#include "protocol/social/leaderboards.h"

namespace roles {

class Friends;

// Stores two leaderboards: one of the player's friends, and a global one. Adds the players on the friends' leaderboard
// to the session's friend store. Only players who are logged in with Facebook can open the panel.
class Leaderboards : private Role {
public:
    using Leaders = std::vector<YarvelLeaderInfoStruct>;

    Leaderboards(const CommonRoles& commonRoles, Friends& friends);

    // Requests the friends' leaderboard, and with `show` opens the panel. If the panel is already open, only closes it.
    void getLeaderBoard(bool show);
    const YarvelLeaderBoardInfo& leaderBoardInfo() const { return leaderBoardInfo_; }

    void getYarvelGlobalLeaderBoard();
    const Leaders& getTopPlayersList() const { return topPlayers_; }
    const Leaders& getPlayersAroundList() const { return playersNearOwnRank_; }

private:
    void OnGetYarvelLeaderBoardSuccess(const YarvelLeaderBoardInfo& info, bool show);
    void OnGetYarvelLeaderBoardError(const std::string& error, bool show);
    void OnGetYarvelGlobalLeaderBoardSuccess(const YarvelLeaderBoardInfo& info);
    void showLeaderBoard(const YarvelLeaderBoardInfo& info);

    Friends& friends_;
    YarvelLeaderBoardInfo leaderBoardInfo_;
    Leaders topPlayers_;
    Leaders playersNearOwnRank_;

public:  // The rest of this class is unused so far, but kept for later features.
    void OnGetYarvelGlobalLeaderBoardError(const std::string&) {}
};

}  // namespace roles
