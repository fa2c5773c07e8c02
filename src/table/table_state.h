#pragma once

#include <string_view>

// The phase of a table. The values follow the order of a game, so that phases can be compared with < and >.
enum TableState {
    TABLE_UNKNOWN = 0,
    TABLE_WAITING = 1,
    TABLE_GAME_INFO = 3,
    TABLE_BID_ON_CATEGORY = 4,  // the categories have not arrived yet
    TABLE_BIDDING = 5,
    TABLE_FINAL_CATEGORIES = 6,
    TABLE_ASK_QUESTION = 7,  // the question has not arrived yet
    TABLE_QUESTION = 8,
    TABLE_QUESTION_FEEDBACK = 9,
    TABLE_ROUND_RESULT = 14,
    TABLE_GAME_RESULT = 15,
    TABLE_RESULTS = 16,  // between two games
    TABLE_DESTROYED = 17,
};

// Returns true in all phases from the first question to the result of the game.
constexpr bool isInPlay(TableState state) { return state >= TABLE_ASK_QUESTION && state <= TABLE_GAME_RESULT; }

// Converts the server's name of a state. Returns TABLE_UNKNOWN if the name is unknown.
TableState getTableStateFromString(std::string_view stateName);
