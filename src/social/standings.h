#pragma once

#include <string>
#include <vector>

#include "protocol/social/leaderboards.h"
#include "social/selected_friends.h"

// The rules of the leaderboard: which of its three lists is shown, and which friends are ticked for a party.
class Standings {
public:
    using Leaders = std::vector<YarvelLeaderInfoStruct>;
    enum class View { Friends, OwnRanking, TopPlayers };

    // `player` is the own JID, or "" when there is none.
    void setFriends(Leaders friends, std::string player);
    void setGlobal(Leaders topPlayers, Leaders aroundPlayer);
    void setPicture(const std::string& playerId, const std::string& pictureUrl);

    // Also unticks everybody.
    void show(View view);
    // Between the two global views. The top players are offered only once a ranking is there.
    void toggleGlobalView();
    View view() const { return view_; }

    // Until the global lists have come, the ranking has one row: the player's own, as it is among the friends.
    const Leaders& shown() const;
    bool isLoading() const { return view_ != View::Friends && aroundPlayer_.empty() && !playerAlone_.empty(); }
    bool isPlayer(const YarvelLeaderInfoStruct& leader) const;
    int placeOfPlayer() const;  // among those shown; 0 when not there
    std::string rankText(int index) const;
    static std::string trophyText(const YarvelLeaderInfoStruct& leader);

    bool canTick(const YarvelLeaderInfoStruct& leader) const { return view_ == View::Friends && !isPlayer(leader); }
    void toggleTick(int index);
    const SelectedFriends& ticked() const { return ticked_; }

private:
    std::string player_;
    Leaders friends_;
    Leaders playerAlone_;
    Leaders aroundPlayer_;
    Leaders topPlayers_;
    View view_ = View::Friends;
    SelectedFriends ticked_;
};
