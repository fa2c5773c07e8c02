/*
 * Holds the bids of one bidding phase. Placed bids are cut to the offered categories and the
 * balance, then added up per player for the stake and per category for the choice of winners.
 */
#include "practice/tables/bidding.h"

#include <algorithm>

namespace practice {

void Bidding::placeBids(const std::string& player_id, const Bids& bids, std::int64_t balance) {
    auto& placed = bids_by_player_[player_id] = {};
    balance = std::max<std::int64_t>(balance, 0);
    for (const auto& category : categories_) {
        const auto bid = bids.find(category);
        if (bid == bids.end()) continue;
        // Earlier categories get the coins first. With a balance of 120 and bids of 100 and 50,
        // the second bid becomes 20. A negative bid becomes 0.
        placed[category] = std::clamp<std::int64_t>(bid->second, 0, balance);
        balance -= placed[category];
    }
}

std::int64_t Bidding::bidOf(const std::string& player_id, const std::string& category) const {
    const auto placed = bids_by_player_.find(player_id);
    return placed == bids_by_player_.end() || !placed->second.contains(category) ? 0 : placed->second.at(category);
}

std::int64_t Bidding::totalBidOf(const std::string& player_id) const {
    std::int64_t sum = 0;
    for (const auto& category : categories_) sum += bidOf(player_id, category);
    return sum;
}

std::vector<Bidding::CategoryBidTotal> Bidding::winningCategories() const {
    std::vector<CategoryBidTotal> choices;
    for (const auto& category : categories_) {
        auto& choice = choices.emplace_back(CategoryBidTotal{category, 0});
        for (const auto& [player, bids] : bids_by_player_) choice.coins += bidOf(player, category);
    }
    // The sort is stable, so categories with equal totals keep the order in which they were
    // offered.
    std::stable_sort(choices.begin(), choices.end(), [](const CategoryBidTotal& left, const CategoryBidTotal& right) {
        return left.coins > right.coins;
    });
    // Six categories leave 3, three leave 2, two leave 1, and a single one stays.
    if (choices.size() > 1) choices.resize(std::min<std::size_t>(3, choices.size() - 1));
    return choices;
}

}  // namespace practice
