#include "widgets/players/player_info_holder.h"

#include <algorithm>
#include <numeric>
#include <utility>

bool compareData(const PlayerInfoHolderStruct& a, const PlayerInfoHolderStruct& b) {
    if (a.status != b.status) return a.status < b.status;
    if (a.penaltyLetters.size() != b.penaltyLetters.size()) return a.penaltyLetters.size() < b.penaltyLetters.size();
    return b.playerLevel < a.playerLevel;
}

// Sorts the players only once, because sorting after each row would be too slow at a table with thousands of players.
// `positions` contains the order of equal players. Each sort would reverse this order. Instead, `isReversed` changes
// with each row: while it is true, the player with the highest position comes first.
void sortPlayersByStanding(std::vector<PlayerInfoHolderStruct>& players,
                           const std::vector<PenaltyLettersChange>& rows) {
    if (rows.empty()) return;
    const int playerCount = static_cast<int>(players.size());
    std::vector<int> positions(players.size());
    std::iota(positions.begin(), positions.end(), 0);
    // The loop begins with the second row. The sort after the first row only reverses the order that equal players have
    // on the screen, even if this row has changed a player's letters.
    bool isReversed = true;
    for (int row = 1; row < std::ssize(rows); ++row) {
        isReversed = !isReversed;
        const auto [player, addedLetters] = rows[row];
        if (addedLetters == 0) continue;
        const bool movesToEnd = addedLetters > 0;  // behind all equal players, otherwise before them
        positions[player] = movesToEnd != isReversed ? playerCount + row : -row;
    }

    std::vector<int> order(players.size());
    std::iota(order.begin(), order.end(), 0);
    std::ranges::sort(order, [&](int a, int b) {
        if (compareData(players[a], players[b])) return true;
        if (compareData(players[b], players[a])) return false;
        return isReversed ? positions[b] < positions[a] : positions[a] < positions[b];
    });
    std::vector<PlayerInfoHolderStruct> sortedPlayers;
    for (const int index : order) sortedPlayers.push_back(std::move(players[index]));
    players = std::move(sortedPlayers);
}

std::string longestPenaltyLetters(const std::vector<PlayerInfoHolderStruct>& players) {
    std::string longest;
    for (const PlayerInfoHolderStruct& player : players) {
        const bool counts = player.status == STATUS_PLAYING || player.status == STATUS_YARVEL;
        if (counts && player.penaltyLetters.size() > longest.size()) longest = player.penaltyLetters;
    }
    return longest;
}
