/*
 * Holds the lists of the leaderboard and picks the one that belongs to the current view. Row
 * indexes passed to the methods count in that list, so they are only valid until the view or the
 * lists change. The player's own entry among the friends fills the own ranking until the global
 * lists arrive.
 */
#include "social/leaderboard_state.h"

#include "platform/text/read_number.h"
#include "table/bare_jid.h"

void LeaderboardState::setFriends(Leaders friends, std::string ownJid) {
    // This has to come before the search below, because isOwnPlayer() compares with ownJid_.
    ownJid_ = std::move(ownJid);
    friends_ = std::move(friends);
    ownRankingUntilLoaded_.clear();
    const auto own = std::ranges::find_if(friends_, [this](const auto& leader) { return isOwnPlayer(leader); });
    if (own != friends_.end()) ownRankingUntilLoaded_.push_back(*own);
}

void LeaderboardState::setGlobalLists(Leaders topPlayers, Leaders playersNearOwnRank) {
    topPlayers_ = std::move(topPlayers);
    playersNearOwnRank_ = std::move(playersNearOwnRank);
}

void LeaderboardState::setPictureUrl(const std::string& playerId, const std::string& pictureUrl) {
    // A player can be in several lists at once, so each one gets the new picture and it survives a
    // change of view.
    for (Leaders* list : {&friends_, &ownRankingUntilLoaded_, &playersNearOwnRank_, &topPlayers_}) {
        for (YarvelLeaderInfoStruct& leader : *list) {
            if (leader.user == playerId) leader.image = pictureUrl;
        }
    }
}

void LeaderboardState::switchView(View view) {
    view_ = view;
    selectedFriends_.clear();
}

void LeaderboardState::toggleGlobalView() {
    // Coming from the friends or the top players, this leads to the own ranking.
    switchView(view_ == View::OwnRanking && !shownLeaders().empty() ? View::TopPlayers : View::OwnRanking);
}

const LeaderboardState::Leaders& LeaderboardState::shownLeaders() const {
    if (view_ == View::Friends) return friends_;
    if (view_ == View::TopPlayers) return topPlayers_;
    return playersNearOwnRank_.empty() ? ownRankingUntilLoaded_ : playersNearOwnRank_;
}

bool LeaderboardState::isOwnPlayer(const YarvelLeaderInfoStruct& leader) const {
    // An unknown own JID matches nobody. Otherwise bare JIDs are compared, so a different resource
    // does not matter.
    return !ownJid_.empty() && isSameBareJid(leader.user, ownJid_);
}

int LeaderboardState::ownPlayerIndex() const {
    const Leaders& leaders = shownLeaders();
    const auto own = std::ranges::find_if(leaders, [this](const auto& leader) { return isOwnPlayer(leader); });
    return own == leaders.end() ? 0 : static_cast<int>(own - leaders.begin());
}

std::string LeaderboardState::rankText(int rowIndex) const {
    // The own ranking can start at any rank, so the rank comes from the data. The other views
    // count rows: index 0 gives "1".
    return view_ == View::OwnRanking ? shownLeaders()[rowIndex].rank : std::to_string(rowIndex + 1);
}

std::string LeaderboardState::trophyText(const YarvelLeaderInfoStruct& leader) {
    // An empty text or "-5" becomes "0", while "120" is returned unchanged.
    return leader.trophy.empty() || quobi::readInt64(leader.trophy) < 0 ? "0" : leader.trophy;
}

void LeaderboardState::toggleSelection(int rowIndex) {
    if (canSelect(shownLeaders()[rowIndex])) selectedFriends_.toggleSelection(shownLeaders()[rowIndex].user);
}
