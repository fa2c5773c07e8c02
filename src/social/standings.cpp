/*
 * Holds the leaderboard rows and decides which list a view shows, with a copy of the player's row
 * among the friends standing in for an empty global ranking. Row indexes refer to the list that is
 * shown, so they are valid only until the view or the lists change.
 */
#include "social/standings.h"

#include "platform/text/read_number.h"
#include "table/same_address.h"

void Standings::setFriends(Leaders friends, std::string player) {
    player_ = std::move(player);
    friends_ = std::move(friends);
    playerAlone_.clear();
    const auto own = std::ranges::find_if(friends_, [this](const auto& leader) { return isPlayer(leader); });
    if (own != friends_.end()) playerAlone_.push_back(*own);
}

void Standings::setGlobal(Leaders topPlayers, Leaders aroundPlayer) {
    topPlayers_ = std::move(topPlayers);
    aroundPlayer_ = std::move(aroundPlayer);
}

void Standings::setPicture(const std::string& playerId, const std::string& pictureUrl) {
    // One player can be in several lists, and playerAlone_ holds a copy, so each list is updated.
    for (Leaders* list : {&friends_, &playerAlone_, &aroundPlayer_, &topPlayers_}) {
        for (YarvelLeaderInfoStruct& leader : *list) {
            if (leader.user == playerId) leader.image = pictureUrl;
        }
    }
}

void Standings::show(View view) {
    view_ = view;
    ticked_.clear();
}

void Standings::toggleGlobalView() {
    // From the friends this leads to the own ranking. With no ranking to show, it stays there.
    show(view_ == View::OwnRanking && !shown().empty() ? View::TopPlayers : View::OwnRanking);
}

const Standings::Leaders& Standings::shown() const {
    if (view_ == View::Friends) return friends_;
    if (view_ == View::TopPlayers) return topPlayers_;
    return aroundPlayer_.empty() ? playerAlone_ : aroundPlayer_;
}

bool Standings::isPlayer(const YarvelLeaderInfoStruct& leader) const {
    return !player_.empty() && sameAddress(leader.user, player_);
}

int Standings::placeOfPlayer() const {
    const Leaders& leaders = shown();
    const auto own = std::ranges::find_if(leaders, [this](const auto& leader) { return isPlayer(leader); });
    return own == leaders.end() ? 0 : static_cast<int>(own - leaders.begin());
}

std::string Standings::rankText(int index) const {
    // The own ranking can start at any place, so its rows carry their rank. In the other lists,
    // index 0 is rank "1".
    return view_ == View::OwnRanking ? shown()[index].rank : std::to_string(index + 1);
}

std::string Standings::trophyText(const YarvelLeaderInfoStruct& leader) {
    // Empty and negative counts are shown as "0".
    return leader.trophy.empty() || quobi::readLongNumber(leader.trophy) < 0 ? "0" : leader.trophy;
}

void Standings::toggleTick(int index) {
    if (canTick(shown()[index])) ticked_.toggle(shown()[index].user);
}
