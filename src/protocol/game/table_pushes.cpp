/*
 * Builds the records about tables from pushes: one reader takes in the complete state, the others
 * a single change or setting. The readers in the anonymous namespace handle nested elements and
 * build on each other, as a seated player is a player with a status plus penalty letters. Units
 * need care, because some times are converted from milliseconds to seconds and others are passed
 * on unchanged. Apart from the clock, which is read for the time limit of a table, the results
 * depend only on the packet.
 */
#include "protocol/game/table_pushes.h"

#include "protocol/record_readers.h"
#include "talk/clock.h"

using buzz::NumberNamed;
using buzz::XmlElement;

namespace game_tasks {

namespace {

// Returns the end of the time limit, in seconds on the clock of talk_base::Time(), or 0 if there is no limit. The
// server sends the remaining time in milliseconds.
std::int64_t ReadTimeout(const XmlElement& query) {
    const std::string& timeout = query.TextNamed("timeout");
    // The text is checked before it is parsed because "false" also stands for no limit.
    if (timeout.empty() || timeout == "false") return 0;
    // The cast to 64 bits comes before the multiplication below, so the product doesn't have to
    // fit in 32 bits. Both divisions drop the fraction: at 100900 ms with a timeout of 2500, now
    // is 100 and the result is (100000 + 2500) / 1000 = 102.
    const auto now = static_cast<std::int64_t>(talk_base::Time() / 1000);
    return (now * 1000 + quobi::readNumber(timeout)) / 1000;
}

std::optional<YarvelQuestion> ReadOpenQuestion(const XmlElement& query) {
    const XmlElement* const open = query.FirstNamed("question");
    // The empty braces give an optional without a value, not a question with empty fields.
    if (!open) return {};
    YarvelQuestion question = buzz::ReadQuestion(*open);
    // Whole seconds are kept, so 15999 ms become 15.
    question.totalTimeoutSeconds = NumberNamed<std::int64_t>(*open, "totaltimeout") / 1000;
    question.alternateOptions = buzz::ReadOptions(*open, "alternate_option");
    // Options inside the question take precedence. Only if there are none are those beside the
    // question, directly in the query, used.
    if (question.alternateOptions.empty()) question.alternateOptions = buzz::ReadOptions(query, "alternate_option");
    return question;
}

// Without an offer the result has no value, which tells the receiver that no bidding is open. The
// explicit std::optional gives both branches of the conditional a common type.
std::optional<YarvelBiddingCategory> ReadOpenBidding(const XmlElement& query) {
    const XmlElement* const offer = query.FirstNamed("categorys");
    return offer ? std::optional(buzz::ReadBiddingCategory(*offer)) : std::nullopt;
}

// Used for seated players and for new ones, so that both get the same mapping of the status. It
// replaces any status that ReadPlayer has set.
YarvelPlayerStruct ReadPlayerWithStatus(const XmlElement& element) {
    YarvelPlayerStruct player = buzz::ReadPlayer(element);
    const PLAYER_STATUS status = buzz::ReadPlayerStatus(element);
    // Only the records of PlayerActivatedListenerTask contain STATUS_WATCHING. In the other records, players who watch
    // have STATUS_NONE.
    player.status = status == STATUS_WATCHING ? STATUS_NONE : status;
    return player;
}

YarvelPlayerStruct ReadSeatedPlayer(const XmlElement& element) {
    YarvelPlayerStruct player = ReadPlayerWithStatus(element);
    player.penaltyLetters = element.TextNamed("yarvel");
    return player;
}

}  // namespace

YarvelTableInfoStruct TableInformationListenerTask::ExtractFromPacket(const XmlElement& iq) {
    const XmlElement& query = QueryElement(iq);
    // Three times with different meanings are set here. timeoutAt is a point on the local clock,
    // relearningTotalTime is a duration converted from milliseconds, so 65000 becomes 65, and
    // relearningTotalUtcTime is passed on unchanged. The "0" for the rank and the question counts
    // repeats the defaults of the struct, because an initializer given here replaces them.
    return {
        .tableJid = buzz::BareSenderJid(iq),
        .name = query.TextNamed("name"),
        .type = query.TextNamed("type"),
        .tableState = query.TextNamed("tablestate"),
        .playerCount = query.TextNamed("playercount"),
        .maxPlayers = query.TextNamed("maxplayers"),
        .ticketCost = query.TextNamed("ticketcost"),
        .entryKey = query.TextNamed("entry_key"),
        .maxNumOfQuestions = NumberNamed<std::int64_t>(query, "maxnumofquestions"),
        .timeoutAt = ReadTimeout(query),
        .relearningTotalTime = NumberNamed<std::int64_t>(query, "relearning_total_time") / 1000,
        .relearningTotalUtcTime = NumberNamed<std::int64_t>(query, "relearning_total_utc_time"),
        .link = query.TextNamed("link"),
        .adProvider = query.TextNamed("adprovider"),
        .powerUps = buzz::ReadPowerUpOffers(query),
        .question = ReadOpenQuestion(query),
        .biddingCategory = ReadOpenBidding(query),
        .money = query.TextNamed("money"),
        .energy = query.TextNamed("energy"),
        .players = buzz::ReadAllNamed(query, "player", ReadSeatedPlayer),
        .tableInvitePassword = query.TextNamed("table_invite_password"),
        .tableOwner = query.TextNamed("table_owner"),
        .partyName = query.TextNamed("party_name"),
        .tournamentName = query.TextNamed("tournament_name"),
        .tournamentId = query.TextNamed("tournament_id"),
        .playerRank = buzz::TextNamed(query, "playerrank", "0"),
        .questionAsked = buzz::TextNamed(query, "questionasked", "0"),
        .questionCorrect = buzz::TextNamed(query, "questioncorrect", "0"),
        .themeUrl = query.TextNamed("theme_url"),
        .themeCloudUrl = query.TextNamed("theme_cloud_url"),
        .bgUrl = query.TextNamed("bg_url"),
        .housing1Url = query.TextNamed("housing1_url"),
        .housing2Url = query.TextNamed("housing2_url"),
    };
}

YarvelTableUpdate TableUpdateListenerTask::ExtractFromPacket(const XmlElement& iq) {
    const XmlElement& query = QueryElement(iq);
    // The presence of the kill element decides, not its text. An empty kill element still sets the
    // flag and leaves the message empty.
    return {
        .kill = query.FirstNamed("kill") != nullptr,
        .sender = iq.Attr(buzz::QN_FROM),
        .message = query.TextNamed("kill"),
    };
}

SeatUpdate SeatUpdateListenerTask::ExtractFromPacket(const XmlElement& iq) {
    const XmlElement& query = QueryElement(iq);
    // The sender keeps its resource here, unlike the tableJid of the table information. Reduce it
    // to the bare JID before comparing the two.
    return {
        .leave = query.TextNamed("leave"),
        .sender = iq.Attr(buzz::QN_FROM),
        .tableOwner = query.TextNamed("table_owner"),
    };
}

YarvelPlayerStruct YarvelNewPlayerJoinedListenerTask::ExtractFromPacket(const XmlElement& iq) {
    // The query itself serves as the player element, since the player's values are its direct
    // children. The sender and the total are added afterwards because the shared reader doesn't
    // set them.
    YarvelPlayerStruct player = ReadPlayerWithStatus(QueryElement(iq));
    player.sender = iq.Attr(buzz::QN_FROM);
    player.total = QueryElement(iq).TextNamed("total");
    return player;
}

ActivatePlayerStruct PlayerActivatedListenerTask::ExtractFromPacket(const XmlElement& iq) {
    const XmlElement& query = QueryElement(iq);
    // The status is read directly, without ReadPlayerWithStatus, so that STATUS_WATCHING is kept.
    return {
        .status = buzz::ReadPlayerStatus(query),
        .money = query.TextNamed("money"),
        .activate = query.TextNamed("activate"),
        .player = query.TextNamed("player"),
        .sender = buzz::BareSenderJid(iq),
        .worstString = query.TextNamed("worststring"),
    };
}

YarvelGameInfo GameInfoListenerTask::ExtractFromPacket(const XmlElement& iq) {
    const XmlElement& query = QueryElement(iq);
    const auto read_player = [](const XmlElement& player) -> YarvelBootToPlayerStruct {
        return {
            .playerId = player.TextNamed("playerid"),
            .ticketCost = player.TextNamed("ticketcost"),
        };
    };
    // The timeout is the number from the server, not a point on the local clock as in the table
    // information. The players are inside a players element here, not directly in the query.
    return {
        .sender = buzz::BareSenderJid(iq),
        .dMaxPlayers = query.TextNamed("dmaxplayers"),
        .maxPlayers = query.TextNamed("maxplayers"),
        .timeout = NumberNamed<std::int64_t>(query, "timeout"),
        .maxNumOfQuestions = NumberNamed<std::int64_t>(query, "maxnumofquestions"),
        .ticketCost = query.TextNamed("ticketcost"),
        .totalPot = query.TextNamed("totalpot"),
        .players = buzz::ReadAllNamed(buzz::ChildNamed(query, "players"), "player", read_player),
    };
}

PartyConfigStruct PartyConfigListenerTask::ExtractFromPacket(const XmlElement& iq) {
    const XmlElement& query = QueryElement(iq);
    return {
        .sender = buzz::BareSenderJid(iq),
        .partyName = query.TextNamed("party_name"),
        .nearBy = query.TextNamed("near_by"),
    };
}

ExtendPartyStartTimeStruct PartyStartTimeListenerTask::ExtractFromPacket(const XmlElement& iq) {
    const XmlElement& query = QueryElement(iq);
    // Converts milliseconds to whole seconds as text, so 90500 becomes "90". A missing element
    // gives "", which differs from the "0" of an element with less than one second.
    const auto seconds = [&query](std::string_view name) {
        return query.FirstNamed(name) ? std::to_string(NumberNamed(query, name) / 1000) : "";
    };
    return {
        .extendTime = seconds("extendtime"),
        .timeToStart = seconds("timetostart"),
        .sender = buzz::BareSenderJid(iq),
    };
}

}  // namespace game_tasks
