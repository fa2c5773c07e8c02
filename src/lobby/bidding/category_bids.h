#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "protocol/game/bids.h"

namespace lobby {

// The categories on which the player can bid, with the player's bid on each. applyFinalCategories() replaces these bids
// by the total amounts of all players. An index that is out of range changes nothing.
class CategoryBids {
public:
    struct Category {
        std::string name;
        std::string url;
        std::int64_t bid = 0;
    };

    CategoryBids() = default;
    // Copies the first `maxCategoryCount` categories, with the bids that the server has already stored.
    CategoryBids(const std::vector<YarvelCategoryInfo>& offeredCategories, int maxCategoryCount);

    int size() const { return static_cast<int>(categories_.size()); }
    std::string getCategoryNameFor(int index) const;  // in capitals, as it is displayed
    std::string getCategoryUrlFor(int index) const { return has(index) ? categories_[index].url : ""; }
    std::int64_t getCategoryBidFor(int index) const { return has(index) ? categories_[index].bid : 0; }
    std::int64_t totalBid() const;
    // Returns the categories that have a bid.
    std::vector<YarvelCategoryBids> getBidToCategoryVector() const;

    // Return whether the bid has changed. If the bid is smaller than `amount`, subtractBid() sets it to 0.
    bool bidOnCategoryAt(int index, std::int64_t amount);
    bool subtractBid(int index, std::int64_t amount);
    // Sets the bid of each category to the bid of the category with the same index in `previousBids`.
    void copyBidsFrom(const CategoryBids& previousBids);

    // Replaces the bids with the final amounts of the table. Categories that the table has not chosen get 0.
    void applyFinalCategories(const std::vector<YarvelCategoryBids>& finalCategories);
    std::optional<int> findFirstUnchosenCategory(const std::vector<YarvelCategoryBids>& finalCategories) const;
    void remove(int index);
    // Removes the first category that the table has not chosen. Returns false if there is none.
    bool checkAndRemoveCategory(const std::vector<YarvelCategoryBids>& finalCategories);

private:
    void populateCategoryVector(const std::vector<YarvelCategoryInfo>& offeredCategories, int maxCategoryCount);
    void populateCategoryBidVector(const std::vector<YarvelCategoryInfo>& offeredCategories);
    bool has(int index) const { return index >= 0 && index < size(); }

    std::vector<Category> categories_;
};

}  // namespace lobby
