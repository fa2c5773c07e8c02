#include "widgets/players/player_info_holder.h"

#include <utility>

bool compareData(const PlayerInfoHolderStruct& a, const PlayerInfoHolderStruct& b) {
    if (a.status != b.status) return a.status < b.status;
    if (a.penaltyLetters.size() != b.penaltyLetters.size()) return a.penaltyLetters.size() < b.penaltyLetters.size();
    return b.playerLevel < a.playerLevel;
}

void sortPlayersByStanding(std::vector<PlayerInfoHolderStruct>& players) {
    for (auto earlier = players.begin(); earlier != players.end(); ++earlier) {
        for (auto later = earlier + 1; later != players.end(); ++later) {
            if (!compareData(*earlier, *later)) std::swap(*earlier, *later);
        }
    }
}

std::string longestPenaltyLetters(const std::vector<PlayerInfoHolderStruct>& players) {
    std::string longest;
    for (const PlayerInfoHolderStruct& player : players) {
        const bool counts = player.status == STATUS_PLAYING || player.status == STATUS_YARVEL;
        if (counts && player.penaltyLetters.size() > longest.size()) longest = player.penaltyLetters;
    }
    return longest;
}
