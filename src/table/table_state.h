#pragma once

#include <string_view>

// Where a table stands. The states are in the order of a game, and are compared so.
enum TableState {
    TABLE_UNKNOWN = 0,
    TABLE_WAITING = 1,
    TABLE_GAME_INFO = 3,
    TABLE_BID_ON_CATEGORY = 4,  // the offer is yet to come
    TABLE_BIDDING = 5,
    TABLE_FINAL_CATEGORIES = 6,
    TABLE_ASK_QUESTION = 7,  // the question is yet to come
    TABLE_QUESTION = 8,
    TABLE_QUESTION_FEEDBACK = 9,
    TABLE_ROUND_RESULT = 14,
    TABLE_GAME_RESULT = 15,
    TABLE_RESULTS = 16,  // between two games
    TABLE_DESTROYED = 17,
};

// From the first question to the result.
constexpr bool isInPlay(TableState state) { return state >= TABLE_ASK_QUESTION && state <= TABLE_GAME_RESULT; }

// From the server's word for it.
TableState getTableStateFromString(std::string_view word);
