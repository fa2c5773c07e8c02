#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace practice {

// The bids of one game on its categories. They are promises: the table collects them when the bidding closes.
class Bidding {
public:
    using Bids = std::map<std::string, std::int64_t>;  // by category
    struct Choice {
        std::string category;
        std::int64_t coins;
    };

    Bidding() = default;
    explicit Bidding(std::vector<std::string> categories) : categories_(std::move(categories)) {}

    const std::vector<std::string>& categories() const { return categories_; }

    // In place of the player's earlier ones. What is not on offer is dropped, and all are cut to fit the purse.
    void place(const std::string& player, const Bids& bids, std::int64_t purse);
    void withdraw(const std::string& player) { bids_.erase(player); }
    std::int64_t bidOf(const std::string& player, const std::string& category) const;
    std::int64_t totalOf(const std::string& player) const;

    std::vector<Choice> winners() const;  // the three with the most coins, but always fewer than were offered

private:
    std::vector<std::string> categories_;
    std::map<std::string, Bids> bids_;
};

}  // namespace practice
