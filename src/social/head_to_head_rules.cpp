/*
 * Turns a friend's table data into a join request, and the count of penalty letters into a fill
 * level.
 */
#include "social/head_to_head_rules.h"

#include "controller/base/current_table.h"
#include "table/penalty_word.h"

namespace head_to_head {

JoinTableRequest joinRequestFor(const HeadToHeadLayerInfoStruct& friendInfo) {
    if (friendInfo.tableType == game_type::kPublic) return {game_type::kPublic, friendInfo.tableId};
    // The game id serves as the code just for a party that has one; otherwise the table id is
    // sent.
    const bool hasCode = friendInfo.tableType == game_type::kParty && !friendInfo.gameId.empty();
    return {game_type::kParty, hasCode ? friendInfo.gameId : friendInfo.tableId};
}

float penaltyWordProgress(const std::string& penaltyLetters) {
    // No letters still give 0.08335, and two give 0.28 + 0.08335 = 0.36335.
    return isPenaltyWordComplete(penaltyLetters) ? 1 : static_cast<float>(penaltyLetters.size()) * 0.14f + 0.08335f;
}

}  // namespace head_to_head
