/*
 * Converts the push with a round's result into a list of players and some details of the round.
 * The players are inside the `claim` element, while the details are next to it in the query.
 */
#include "protocol/result_pushes.h"

#include "protocol/record_readers.h"

using buzz::FlagNamed;
using buzz::NumberNamed;
using buzz::XmlElement;

namespace game_tasks {

YarvelRoundResultStruct RoundResultListenerTask::ExtractFromPacket(const XmlElement& iq) {
    const XmlElement& query = Query(iq);
    const XmlElement* const claim = query.FirstNamed("claim");
    // Without `claim`, the whole result is empty, even if the query contains `time_saved` or
    // `questionid`.
    if (!claim) return {};

    std::vector<YarvelRoundResult> players;
    for (const XmlElement& player : claim->EachNamed("player")) {
        // `correctans` and `fastest` are read from the query, not from the player, so they are the
        // same in each entry.
        players.push_back({
            .sender = buzz::BareSender(iq),
            .player = buzz::ReadTablePlayer(player),
            .roundWinner = FlagNamed(player, "roundwinner"),
            .yarvel = player.TextNamed("yarvel"),
            .answerCorrect = player.TextNamed("answercorrect"),
            .correctAnswer = query.TextNamed("correctans"),
            .fastest = query.TextNamed("fastest"),
            .time = static_cast<double>(NumberNamed<std::int64_t>(player, "time")),
        });
    }
    return {
        .players = std::move(players),
        .timeSaved = NumberNamed(query, "time_saved"),
        .surveyNext = query.TextNamed("survey_next"),
        .questionId = query.TextNamed("questionid"),
    };
}

}  // namespace game_tasks
