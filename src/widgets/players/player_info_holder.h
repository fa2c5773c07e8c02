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

// Sorts the players with `compareData`. Each call changes the order of players who are equal in this comparison. This
// is intended, so do not replace the function with std::sort.
void sortPlayersByStanding(std::vector<PlayerInfoHolderStruct>& players);

// Returns the penalty letters of the player who has the most of them. Counts only players who are still playing or have
// completed the penalty word. If several players have equally many letters, returns those of the first player.
std::string longestPenaltyLetters(const std::vector<PlayerInfoHolderStruct>& players);
