#include "practice/tables/bidding.h"

#include <algorithm>

namespace practice {

void Bidding::place(const std::string& player, const Bids& bids, std::int64_t purse) {
    auto& placed = bids_[player] = {};
    purse = std::max<std::int64_t>(purse, 0);
    for (const auto& category : categories_) {
        const auto bid = bids.find(category);
        if (bid == bids.end()) continue;
        placed[category] = std::clamp<std::int64_t>(bid->second, 0, purse);
        purse -= placed[category];
    }
}

std::int64_t Bidding::bidOf(const std::string& player, const std::string& category) const {
    const auto placed = bids_.find(player);
    return placed == bids_.end() || !placed->second.contains(category) ? 0 : placed->second.at(category);
}

std::int64_t Bidding::totalOf(const std::string& player) const {
    std::int64_t sum = 0;
    for (const auto& category : categories_) sum += bidOf(player, category);
    return sum;
}

std::vector<Bidding::Choice> Bidding::winners() const {
    std::vector<Choice> choices;
    for (const auto& category : categories_) {
        auto& choice = choices.emplace_back(Choice{category, 0});
        for (const auto& [player, bids] : bids_) choice.coins += bidOf(player, category);
    }
    std::stable_sort(choices.begin(), choices.end(),
                     [](const Choice& one, const Choice& other) { return one.coins > other.coins; });
    if (choices.size() > 1) choices.resize(std::min<std::size_t>(3, choices.size() - 1));
    return choices;
}

}  // namespace practice
