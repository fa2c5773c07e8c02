#include "protocol/social/leaderboard_requests.h"

using buzz::XmlElement;

namespace game_tasks {

namespace {

constexpr std::string_view kError = "Error retrieving leaderboard";

std::vector<YarvelLeaderInfoStruct> ReadLeaders(const XmlElement& query, std::string_view name) {
    return buzz::ListNamed(query, name, [name](const XmlElement& leader) {
        return YarvelLeaderInfoStruct{
            .rank = name == "gleader_around" ? leader.TextNamed("rank") : "",
            .user = leader.TextNamed("user"),
            .name = leader.TextNamed("name"),
            .gender = leader.TextNamed("gender"),
            .hash = leader.TextNamed("hash"),
            .money = leader.TextNamed("money"),
            .level = leader.TextNamed("level"),
            .image = leader.TextNamed("image"),
            .trophy = leader.TextNamed("trophy"),
        };
    });
}

YarvelLeaderBoardInfo ReadLeaderBoard(const XmlElement& query) {
    return {.top = ReadLeaders(query, "gleader_top"), .around = ReadLeaders(query, "gleader_around")};
}

}  // namespace

YarvelLeaderBoardInfo YarvelGetLeaderBoardTask::ExtractFromPacket(bool ok, const XmlElement& iq) {
    if (!ok) return {.error = ErrorText(iq, kError)};
    YarvelLeaderBoardInfo board = ReadLeaderBoard(Query(iq));
    board.leaders = ReadLeaders(Query(iq), "leader");
    return board;
}

YarvelLeaderBoardInfo YarvelGetGlobalLeaderboardTask::ExtractFromPacket(bool ok, const XmlElement& iq) {
    if (!ok) return {.error = ErrorText(iq, kError)};
    return ReadLeaderBoard(Query(iq));
}

}  // namespace game_tasks
