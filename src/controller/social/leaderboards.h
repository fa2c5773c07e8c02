#pragma once

#include <string>
#include <vector>

#include "controller/role.h"
#include "protocol/social/leaderboards.h"

namespace roles {

class Friends;

// The latest answers of the two leaderboards: of the player's friends, which also tells who those are, and of all
// players. Only Facebook players get to see the panel.
class Leaderboards : private Role {
public:
    using Leaders = std::vector<YarvelLeaderInfoStruct>;

    Leaderboards(const Basics& basics, Friends& friends);

    // Asks for the friends' board, and with `show` opens the panel. An open panel is closed instead.
    void getLeaderBoard(bool show);
    const YarvelLeaderBoardInfo& leaderBoardInfo() const { return leaderBoardInfo_; }

    void getYarvelGlobalLeaderBoard();
    const Leaders& getTopPlayersList() const { return topPlayers_; }
    const Leaders& getPlayersAroundList() const { return playersAround_; }

private:
    void OnGetYarvelLeaderBoardSuccess(const YarvelLeaderBoardInfo& info, bool show);
    void OnGetYarvelLeaderBoardError(const std::string& error, bool show);
    void OnGetYarvelGlobalLeaderBoardSuccess(const YarvelLeaderBoardInfo& info);
    void showLeaderBoard(const YarvelLeaderBoardInfo& info);

    Friends& friends_;
    YarvelLeaderBoardInfo leaderBoardInfo_;
    Leaders topPlayers_;
    Leaders playersAround_;

public:  // Spare: nothing calls these.
    void OnGetYarvelGlobalLeaderBoardError(const std::string&) {}
};

}  // namespace roles
