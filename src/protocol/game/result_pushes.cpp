/*
 * Turns pushes about rounds, games, tournament rounds and relearning games into records. Each
 * ExtractFromPacket finds the payload with QueryElement and copies the texts and numbers of its
 * child elements into a record that it returns by value. The helpers in the anonymous namespace do
 * the same for one nested element, either called directly or handed to ReadAllNamed. Nothing is
 * stored between pushes, so each record depends on its own packet alone.
 */
#include "protocol/game/result_pushes.h"

#include "protocol/record_readers.h"

using buzz::FlagNamed;
using buzz::NumberNamed;
using buzz::XmlElement;

namespace game_tasks {

namespace {

// The money and the time stay text here, so code that calculates with them must parse them first.
// Designated initializers must follow the order in which the struct declares its members; a new
// member needs the same position in both.
YarvelOtherPlayer ReadOtherPlayer(const XmlElement& player) {
    return {
        .id = player.TextNamed("otherplayerid"),
        .name = player.TextNamed("otherplayername"),
        .updatedMoney = player.TextNamed("otherplayerupdatedmoney"),
        .playerState = player.TextNamed("player_state"),
        .resultType = player.TextNamed("result_type"),
        .trophy = player.TextNamed("player_trophy"),
        .time = player.TextNamed("time"),
        .answer = player.TextNamed("answer"),
    };
}

// The caller runs this only if the player element exists. The counts and the rank stay text, as
// the server wrote them.
TournamentPlayerRoundResult ReadTournamentPlayer(const XmlElement& player) {
    return {
        .answerCorrect = player.TextNamed("answercorrect"),
        .questionsAsked = player.TextNamed("num_questions_asked"),
        .correctAnswers = player.TextNamed("num_correct_answer"),
        .totalPlayers = player.TextNamed("total_players"),
        .yourRank = player.TextNamed("your_rank"),
    };
}

// The headings come from the board element itself, while each row comes from one of its
// player_data elements.
YarvelMiniLeaderBoardInfo ReadMiniLeaderboard(const XmlElement& board) {
    const auto read_row = [](const XmlElement& row) -> YarvelTournamentRoundResultLeaderBoardData {
        return {
            .playerName = row.TextNamed("playername"),
            .rank = row.TextNamed("rank"),
            .time = row.TextNamed("time"),
            .correctAnswers = row.TextNamed("no_correct_ans"),
            .totalAnswers = row.TextNamed("totalans"),
        };
    };
    return {
        .title = board.TextNamed("title1"),
        .dataTitle = board.TextNamed("data_title"),
        .dataTitle2 = board.TextNamed("data_title2"),
        .titleImageUrl = board.TextNamed("title_image_url"),
        .rows = buzz::ReadAllNamed(board, "player_data", read_row),
    };
}

}  // namespace

YarvelRoundResultStruct RoundResultListenerTask::ExtractFromPacket(const XmlElement& iq) {
    const XmlElement& query = QueryElement(iq);
    const XmlElement* const claim = query.FirstNamed("claim");
    // Without a claim element the whole record keeps its defaults. Even a time_saved or questionid
    // in the same query is then not read.
    if (!claim) return {};

    // The correct answer and the fastest time are stored once in the query, not in the player
    // elements, so the same values are copied into the record of each player. The sender is
    // computed once, when the lambda is created. The cast is needed because braces reject an
    // implicit conversion from a 64-bit integer to double.
    const auto read_player = [&, sender = buzz::BareSenderJid(iq)](const XmlElement& player) -> YarvelRoundResult {
        return {
            .sender = sender,
            .player = buzz::ReadTablePlayer(player),
            .isRoundWinner = FlagNamed(player, "roundwinner"),
            .yarvel = player.TextNamed("yarvel"),
            .answerCorrect = player.TextNamed("answercorrect"),
            .correctAnswer = query.TextNamed("correctans"),
            .fastest = query.TextNamed("fastest"),
            .time = static_cast<double>(NumberNamed<std::int64_t>(player, "time")),
        };
    };
    return {
        .players = buzz::ReadAllNamed(*claim, "player", read_player),
        .timeSavedMs = NumberNamed(query, "time_saved"),
        .surveyNext = query.TextNamed("survey_next"),
        .questionId = query.TextNamed("questionid"),
    };
}

YarvelGameResult GameResultsListenerTask::ExtractFromPacket(const XmlElement& iq) {
    // Packets of another type give a record with empty texts, zeros and no players. The return
    // type can't report a failure, so the receiver sees just these defaults.
    if (iq.Attr(buzz::QN_TYPE) != buzz::STR_SET) return {};
    const XmlElement& query = QueryElement(iq);
    // The amounts of money are read as 64-bit numbers, the counts as int. The list of players is
    // nested twice: allplayers is the wrapper, and each element named players inside it describes
    // a single player.
    return {
        .sender = buzz::BareSenderJid(iq),
        .player = buzz::ReadTablePlayer(query),
        .xp = query.TextNamed("xp"),
        .nextXp = query.TextNamed("nextxp"),
        .yarvel = query.TextNamed("yarvel"),
        .title = query.TextNamed("title"),
        .tableType = query.TextNamed("table_type"),
        .resultPageUrl = query.TextNamed("result_link"),
        .isRelearningGameCompleted = FlagNamed(query, "relearning_game_completed"),
        .amountWon = NumberNamed<std::int64_t>(query, "amountwon"),
        .boot = NumberNamed<std::int64_t>(query, "boot"),
        .bidAmount = NumberNamed<std::int64_t>(query, "bidamount"),
        .totalBid = NumberNamed<std::int64_t>(query, "totalbid"),
        .money = NumberNamed<std::int64_t>(query, "money"),
        .energy = NumberNamed(query, "energy"),
        .yourPosition = NumberNamed(query, "yourposition"),
        .totalQuestions = NumberNamed(query, "totalq"),
        .totalCorrectAnswers = NumberNamed(query, "totalcorrect"),
        .fastestQuestions = static_cast<float>(NumberNamed(query, "fastestq")),
        .totalAnswerTimeMs = NumberNamed<std::int64_t>(query, "totaltime"),
        .otherPlayers = buzz::ReadAllNamed(buzz::ChildNamed(query, "allplayers"), "players", ReadOtherPlayer),
        .timeout = NumberNamed<std::int64_t>(query, "timeout"),
        .autoReplayDeadlineUtc = NumberNamed<std::int64_t>(query, "utc_timeout"),
    };
}

YarvelTournamentRoundResult TournamentRoundResultListenerTask::ExtractFromPacket(const XmlElement& iq) {
    const XmlElement& query = QueryElement(iq);
    // The two optional members aren't named here and so start without a value. They are filled
    // below only if their elements exist, which lets the receiver tell a missing part from one
    // with empty texts.
    YarvelTournamentRoundResult result{
        .timeLeftText = query.TextNamed("time_left"),
        .correctAnswer = query.TextNamed("correctans"),
        .tableId = query.TextNamed("tableid"),
        .marquee = query.TextNamed("marquee"),
    };
    if (const XmlElement* const player = query.FirstNamed("player")) {
        result.playerResult = ReadTournamentPlayer(*player);
    }
    if (const XmlElement* const board = query.FirstNamed("mini_leaderboard")) {
        result.miniLeaderboard = ReadMiniLeaderboard(*board);
    }
    return result;
}

RelearningGameplayPopupStruct RelearningGameplayPopupListenerTask::ExtractFromPacket(const XmlElement& iq) {
    const XmlElement& query = QueryElement(iq);
    // The product IDs are in the nested enable element, while the other values are direct children
    // of the query. The time is already in seconds and isn't converted.
    return {
        .attempted = query.TextNamed("attempted"),
        .moretocome = query.TextNamed("moretocome"),
        .correctlyanswered = query.TextNamed("correctlyanswered"),
        .time = NumberNamed<std::int64_t>(query, "time"),
        .sku = buzz::TextsNamed(buzz::ChildNamed(query, "enable"), "sku"),
    };
}

}  // namespace game_tasks
