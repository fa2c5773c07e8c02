#pragma once

#include <string>
#include <vector>

#include "controller/role.h"
#include "controller/screens/panel_rows.h"

struct HeadToHeadChallengeStruct;

// A friend's picture on the lobby's head-to-head button.
struct HeadToHeadButtonInfoStruct {
    std::string playerId;
    std::string pictureUrl;
};

namespace roles {

class Friends;
class Leaderboards;

// Lists the friends who are online. The player can join or watch friends who are at a table, and invite the others.
// Names and pictures come from the leaderboard, so friends who are not on the leaderboard are not listed.
class HeadToHead : private Role {
public:
    HeadToHead(const CommonRoles& commonRoles, Friends& friends, Leaderboards& leaderboards)
        : Role(commonRoles), friends_(friends), leaderboards_(leaderboards) {}

    // Requests the list and opens the panel with it. With `refreshOnly`, only updates the panel if it exists.
    void sendHeadToHeadChallengeList(bool refreshOnly);

    std::vector<HeadToHeadButtonInfoStruct> getHTHbuttonAssetVector() const;

private:
    using Rows = std::vector<HeadToHeadLayerInfoStruct>;

    void getHeadToHeadChallengeList(const std::vector<std::string>& players, bool refreshOnly);
    void onGetHeadToHeadChallengeListSuccess(const std::vector<HeadToHeadChallengeStruct>& entries, bool refreshOnly);
    void onGetHeadToHeadChallengeListError(bool isScreenUnchanged);  // also called when the reply comes too late
    Rows fillHeadToHeadListData(std::vector<HeadToHeadChallengeStruct> entries) const;
    void showHeadToHeadLayer(Rows rows, bool refreshOnly);

    Friends& friends_;
    Leaderboards& leaderboards_;
};

}  // namespace roles
