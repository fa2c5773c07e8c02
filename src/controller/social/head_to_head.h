#pragma once

#include <string>
#include <vector>

#include "controller/role.h"
#include "controller/screens/rows.h"

struct HeadToHeadChallengeStruct;

// A face on the lobby's head-to-head button.
struct HeadToHeadButtonInfoStruct {
    std::string playerId;
    std::string pictureUrl;
};

namespace roles {

class Friends;
class Leaderboards;

// Which of the friends who are online sit at a table, to be watched or joined. Their names and pictures come from the
// leaderboard: a friend who is not on it is not shown.
class HeadToHead : private Role {
public:
    HeadToHead(const Basics& basics, Friends& friends, Leaderboards& leaderboards)
        : Role(basics), friends_(friends), leaderboards_(leaderboards) {}

    // The answer opens the panel, or closes it when it is open; a refresh only refills a panel that is there.
    void sendHeadToHeadChallengeList(bool refreshOnly);

    std::vector<HeadToHeadButtonInfoStruct> getHTHbuttonAssetVector() const;

private:
    using Rows = std::vector<HeadToHeadLayerInfoStruct>;

    void getHeadToHeadChallengeList(const std::vector<std::string>& players, bool refreshOnly);
    void onGetHeadToHeadChallengeListSuccess(const std::vector<HeadToHeadChallengeStruct>& entries, bool refreshOnly);
    void onGetHeadToHeadChallengeListError(bool isAwaited);  // or it came too late
    Rows fillHeadToHeadListData(std::vector<HeadToHeadChallengeStruct> entries) const;
    void showHeadToHeadLayer(Rows rows, bool refreshOnly);

    Friends& friends_;
    Leaderboards& leaderboards_;
};

}  // namespace roles
