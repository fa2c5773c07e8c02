#include "social/head_to_head_rules.h"

#include "controller/base/current_table.h"
#include "table/penalty_word.h"

namespace head_to_head {

Way wayTo(const HeadToHeadLayerInfoStruct& row) {
    if (row.tableType == game_type::kPublic) return {game_type::kPublic, row.tableId};
    const bool hasCode = row.tableType == game_type::kParty && !row.gameId.empty();
    return {game_type::kParty, hasCode ? row.gameId : row.tableId};
}

float filledShare(const std::string& worstString) {
    return completesPenaltyWord(worstString) ? 1 : static_cast<float>(worstString.size()) * 0.14f + 0.08335f;
}

}  // namespace head_to_head
