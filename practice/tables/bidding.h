#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace practice {

// The bids of all players on the categories of one game. The table collects the coins only when the bidding closes.
class Bidding {
public:
    using Bids = std::map<std::string, std::int64_t>;  // by category
    struct CategoryBidTotal {
        std::string category;
        std::int64_t coins;
    };

    Bidding() = default;
    explicit Bidding(std::vector<std::string> categories) : categories_(std::move(categories)) {}

    const std::vector<std::string>& categories() const { return categories_; }

    // Replaces the player's earlier bids. Ignores categories that are not offered, and reduces the bids to the player's
    // balance.
    void placeBids(const std::string& player_id, const Bids& bids, std::int64_t balance);
    void withdrawBids(const std::string& player_id) { bids_by_player_.erase(player_id); }
    std::int64_t bidOf(const std::string& player_id, const std::string& category) const;
    std::int64_t totalBidOf(const std::string& player_id) const;

    // Returns the three categories with the most coins. If only two or three are offered, leaves out the one with the
    // fewest.
    std::vector<CategoryBidTotal> winningCategories() const;

private:
    std::vector<std::string> categories_;
    std::map<std::string, Bids> bids_by_player_;
};

}  // namespace practice
