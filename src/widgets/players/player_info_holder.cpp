#include "widgets/players/player_info_holder.h"

#include <utility>

bool compareData(const PlayerInfoHolderStruct& a, const PlayerInfoHolderStruct& b) {
    if (a.status != b.status) return a.status < b.status;
    if (a.penaltyLetters.size() != b.penaltyLetters.size()) return a.penaltyLetters.size() < b.penaltyLetters.size();
    return b.playerLevel < a.playerLevel;
}

void sortHolders(std::vector<PlayerInfoHolderStruct>& holders) {
    for (auto earlier = holders.begin(); earlier != holders.end(); ++earlier) {
        for (auto later = earlier + 1; later != holders.end(); ++later) {
            if (!compareData(*earlier, *later)) std::swap(*earlier, *later);
        }
    }
}

std::string longestPenaltyLetters(const std::vector<PlayerInfoHolderStruct>& holders) {
    std::string longest;
    for (const PlayerInfoHolderStruct& holder : holders) {
        const bool counts = holder.status == STATUS_PLAYING || holder.status == STATUS_YARVEL;
        if (counts && holder.penaltyLetters.size() > longest.size()) longest = holder.penaltyLetters;
    }
    return longest;
}
