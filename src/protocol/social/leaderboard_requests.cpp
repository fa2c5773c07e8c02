/*
 * Reads the replies to both leaderboard requests. They share ReadLeaderBoard for the two lists of
 * all players, and YarvelGetLeaderBoardTask adds the friends from the `leader` elements. If the
 * request fails, the lists stay empty and only the error is set.
 */
#include "protocol/social/leaderboard_requests.h"

#include "protocol/record_readers.h"

using buzz::XmlElement;

namespace game_tasks {

namespace {

constexpr std::string_view kError = "Error retrieving leaderboard";

std::vector<YarvelLeaderInfoStruct> ReadLeaders(const XmlElement& query, std::string_view name) {
    return buzz::ReadAllNamed(query, name, [name](const XmlElement& leader) {
        YarvelLeaderInfoStruct row = buzz::ReadLeader(leader);
        // This must be the same name that ReadLeaderBoard passes for the players near the own
        // rank. If only one of the two is changed, their ranks stay empty.
        if (name == "gleader_around") row.rank = leader.TextNamed("rank");
        row.image = leader.TextNamed("image");
        row.trophy = leader.TextNamed("trophy");
        return row;
    });
}

YarvelLeaderBoardInfo ReadLeaderBoard(const XmlElement& query) {
    return {.topPlayers = ReadLeaders(query, "gleader_top"),
            .playersNearOwnRank = ReadLeaders(query, "gleader_around")};
}

}  // namespace

YarvelLeaderBoardInfo YarvelGetLeaderBoardTask::ExtractFromPacket(bool ok, const XmlElement& iq) {
    if (!ok) return {.error = ErrorText(iq, kError)};
    YarvelLeaderBoardInfo board = ReadLeaderBoard(QueryElement(iq));
    board.friends = ReadLeaders(QueryElement(iq), "leader");
    return board;
}

YarvelLeaderBoardInfo YarvelGetGlobalLeaderboardTask::ExtractFromPacket(bool ok, const XmlElement& iq) {
    if (!ok) return {.error = ErrorText(iq, kError)};
    return ReadLeaderBoard(QueryElement(iq));
}

}  // namespace game_tasks
