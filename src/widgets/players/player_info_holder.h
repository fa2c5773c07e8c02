#pragma once

#include <string>
#include <vector>

#include "protocol/social/players.h"

class PlayerButton;

// A player in a YarvelPageView: the player's data, and the button that shows the data.
struct PlayerInfoHolderStruct {
    std::string playerId;
    std::string playerLevel;
    std::string penaltyLetters;
    std::string chipsText;  // unused so far
    std::string displayName;
    PLAYER_STATUS status = STATUS_PLAYING;
    PlayerButton* menuItem = nullptr;  // owned by a page of the YarvelPageView
};

// Returns true if `a` must be sorted before `b`. Compares the status first, then the number of letters (fewer first),
// then the level (higher first). Levels are compared as text.
bool compareData(const PlayerInfoHolderStruct& a, const PlayerInfoHolderStruct& b);

// What a row of a round result has changed.
struct PenaltyLettersChange {
    int playerIndex = 0;   // among the players on the screen
    int addedLetters = 0;  // 0 if the row's player is not on the screen, and negative if the player has lost letters
};

// Sorts the players with `compareData` after the rows of a round result have been applied. The order of equal players
// is the one that results from sorting after each row: each of these sorts reverses the order of equal players, and a
// player who gets a letter moves behind the players who already have as many letters. Without any row, does nothing.
void sortPlayersByStanding(std::vector<PlayerInfoHolderStruct>& players, const std::vector<PenaltyLettersChange>& rows);

// Returns the penalty letters of the player who has the most of them. Counts only players who are still playing or have
// completed the penalty word. If several players have equally many letters, returns those of the first player.
std::string longestPenaltyLetters(const std::vector<PlayerInfoHolderStruct>& players);
