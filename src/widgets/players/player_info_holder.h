#pragma once

#include <string>
#include <vector>

#include "protocol/social/players.h"

class HolderItem;

// One player in a players' strip: what is known of them, and the button that shows it.
struct PlayerInfoHolderStruct {
    std::string playerId;
    std::string playerLevel;
    std::string penaltyLetters;
    std::string chipsText;
    std::string displayName;
    PLAYER_STATUS status = STATUS_PLAYING;
    HolderItem* menuItem = nullptr;  // owned by the strip's page
};

// Whether `a` stands before `b`: by status, then the fewer letters, then the higher level, compared as text.
bool compareData(const PlayerInfoHolderStruct& a, const PlayerInfoHolderStruct& b);

// Holders of equal rank change places too, so that nobody is always the one on a later page.
void sortHolders(std::vector<PlayerInfoHolderStruct>& holders);

// The most letters that anybody holds who plays or has played to the end; the first of several as long.
std::string longestPenaltyLetters(const std::vector<PlayerInfoHolderStruct>& holders);
