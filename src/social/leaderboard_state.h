#pragma once

#include <string>
#include <vector>

#include "protocol/social/leaderboards.h"
#include "social/selected_friends.h"

// The data of the leaderboard panel. It decides which list is shown, and stores which friends are selected for a party.
class LeaderboardState {
public:
    using Leaders = std::vector<YarvelLeaderInfoStruct>;
    enum class View { Friends, OwnRanking, TopPlayers };

    // `ownJid` is the JID of the local player, or empty if the JID is unknown.
    void setFriends(Leaders friends, std::string ownJid);
    void setGlobalLists(Leaders topPlayers, Leaders playersNearOwnRank);
    void setPictureUrl(const std::string& playerId, const std::string& pictureUrl);

    // Sets the current view and clears the selection.
    void switchView(View view);
    // Switches between the two global views: the players near the player's own rank, and the top players. Does not
    // switch to the top players if the first view is empty.
    void toggleGlobalView();
    View view() const { return view_; }

    // Returns the rows of the current view. Until the global lists arrive, View::OwnRanking contains only the player's
    // own row from the list of friends.
    const Leaders& shownLeaders() const;
    bool isLoading() const {
        return view_ != View::Friends && playersNearOwnRank_.empty() && !ownRankingUntilLoaded_.empty();
    }
    bool isOwnPlayer(const YarvelLeaderInfoStruct& leader) const;
    int ownPlayerIndex() const;  // position in the current view, or 0 if the player is not in it
    std::string rankText(int rowIndex) const;
    static std::string trophyText(const YarvelLeaderInfoStruct& leader);

    bool canSelect(const YarvelLeaderInfoStruct& leader) const {
        return view_ == View::Friends && !isOwnPlayer(leader);
    }
    void toggleSelection(int rowIndex);
    const SelectedFriends& selectedFriends() const { return selectedFriends_; }

private:
    std::string ownJid_;
    Leaders friends_;
    Leaders ownRankingUntilLoaded_;
    Leaders playersNearOwnRank_;
    Leaders topPlayers_;
    View view_ = View::Friends;
    SelectedFriends selectedFriends_;
};
