/*
 * Asks the game server for the head-to-head challenges of the friends who are online, and shows
 * the reply as rows in a panel. The online set comes from Friends, and names, pictures and order
 * come from the leaderboard, so an online friend who is missing there gets no row. The online set
 * is read once for the request and again for the reply.
 */
#include "controller/social/head_to_head.h"

#include <algorithm>

#include "controller/role_includes.h"
#include "controller/social/friends.h"
#include "controller/social/leaderboards.h"
#include "protocol/social/challenge_requests.h"

namespace roles {

void HeadToHead::sendHeadToHeadChallengeList(bool refreshOnly) {
    const std::set<std::string>& players = friends_.onlinePlayers();
    getHeadToHeadChallengeList({players.begin(), players.end()}, refreshOnly);
}

void HeadToHead::getHeadToHeadChallengeList(const std::vector<std::string>& players, bool refreshOnly) {
    // A refresh shows no loading message. The reply handler holds a copy of `notice`, so the
    // object lives at least as long as that handler.
    const Notice notice = !refreshOnly ? dialogs_.showMessageDialog(POPUP_TYPE::Message, "Loading...") : nullptr;
    request<game_tasks::HeadToHeadChallengeListNotifierTask>(
        [players](auto& task, const buzz::Jid& gameServer) { task.sendOnlinePlayersList(gameServer, players); },
        [this, refreshOnly, notice, isScreenUnchanged = popUpQueue_.makeScreenUnchangedCheck()](
            bool ok, const HeadToHeadChallengeInfo& info) {
            if (ok && isScreenUnchanged()) return onGetHeadToHeadChallengeListSuccess(info.players, refreshOnly);
            // A good reply also ends here if the screen has changed. Its data is dropped without
            // an error message, but the lobby button is still updated.
            onGetHeadToHeadChallengeListError(isScreenUnchanged());
        });
}

void HeadToHead::onGetHeadToHeadChallengeListSuccess(const std::vector<HeadToHeadChallengeStruct>& entries,
                                                     bool refreshOnly) {
    showHeadToHeadLayer(fillHeadToHeadListData(entries), refreshOnly);
}

void HeadToHead::onGetHeadToHeadChallengeListError(bool isScreenUnchanged) {
    if (isScreenUnchanged) dialogs_.showMessageDialogWithTimeout(POPUP_TYPE::Message, "ERROR RETRIEVING INFO...", 2);
    if (LobbyScreen* lobby = screen_.runningLobby()) lobby->disableEnableHTHButton(true);
}

// Returns the rows in the order of the leaderboard, without the friends who have gone offline since the request.
HeadToHead::Rows HeadToHead::fillHeadToHeadListData(std::vector<HeadToHeadChallengeStruct> entries) const {
    constexpr auto kPlayer = &HeadToHeadChallengeStruct::playerId;
    // equal_range() below needs entries sorted by player. The stable sort keeps the server's order
    // among one player's entries. For example, b1, a1, b2 becomes a1, b1, b2, and a leaderboard
    // with b before a then gives the rows b1, b2, a1.
    std::ranges::stable_sort(entries, {}, kPlayer);
    Rows rows;
    for (const YarvelLeaderInfoStruct& leader : leaderboards_.leaderBoardInfo().friends) {
        if (!friends_.onlinePlayers().contains(leader.user)) continue;
        for (const HeadToHeadChallengeStruct& entry : std::ranges::equal_range(entries, leader.user, {}, kPlayer)) {
            rows.push_back({.playerId = entry.playerId,
                            .tableId = entry.tableId,
                            .pictureUrl = leader.image,
                            .name = leader.name,
                            .worstString = entry.worstString,
                            .tableType = entry.tableType,
                            .level = leader.level,
                            .gameId = entry.gameId});
        }
    }
    return rows;
}

void HeadToHead::showHeadToHeadLayer(Rows rows, bool refreshOnly) {
    // A refresh fills a panel that exists and never opens one. If there is none, the rows are
    // dropped.
    auto* panel = refreshOnly ? panels_.findPanel<HeadToHeadPanel>(PanelKind::HeadToHead)
                              : panels_.openPanel<HeadToHeadPanel>(PanelKind::HeadToHead);
    if (panel) panel->setList(std::move(rows));
}

// Uses the same leaderboard order and online check as the rows, but sends no request, so a friend
// without any challenge entry also gets a face.
std::vector<HeadToHeadButtonInfoStruct> HeadToHead::getHTHbuttonAssetVector() const {
    std::vector<HeadToHeadButtonInfoStruct> faces;
    for (const YarvelLeaderInfoStruct& leader : leaderboards_.leaderBoardInfo().friends) {
        if (friends_.onlinePlayers().contains(leader.user)) faces.push_back({leader.user, leader.image});
    }
    return faces;
}

}  // namespace roles
