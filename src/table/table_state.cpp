/*
 * Translates the server's state names into table phases with a linear search through a constant
 * list, in which several names may share a phase.
 */
#include "table/table_state.h"

#include <utility>

TableState getTableStateFromString(std::string_view stateName) {
    static constexpr std::pair<std::string_view, TableState> kStates[] = {
        {"wait_for_players", TABLE_WAITING}, {"join_bots", TABLE_WAITING},
        {"start_game", TABLE_WAITING},       {"bid_on_category", TABLE_BID_ON_CATEGORY},
        {"broadcast_bid", TABLE_BIDDING},    {"ask_question", TABLE_ASK_QUESTION},
        {"handle_answers", TABLE_QUESTION},  {"handle_question_feedback", TABLE_QUESTION_FEEDBACK},
        {"show_info", TABLE_GAME_INFO},      {"results", TABLE_RESULTS},
        {"reset_table", TABLE_RESULTS},      {"destroy", TABLE_DESTROYED},
    };
    for (const auto& [name, state] : kStates) {
        if (name == stateName) return state;
    }
    // The comparison is exact, so an empty name or one in different case ends here too.
    return TABLE_UNKNOWN;
}
