#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "protocol/game/bids.h"

namespace lobby {

// The categories on offer and the player's bid on each; after the table has chosen, what all have bid. An index that
// names no category changes nothing.
class CategoryBids {
public:
    struct Category {
        std::string name;
        std::string url;
        std::int64_t bid = 0;
    };

    CategoryBids() = default;
    // No more than `listLength` of them, with the bids that the server knows of.
    CategoryBids(const std::vector<YarvelCategoryInfo>& offered, int listLength);

    int size() const { return static_cast<int>(categories_.size()); }
    std::string getCategoryNameFor(int index) const;  // as it is shown
    std::string getCategoryUrlFor(int index) const { return has(index) ? categories_[index].url : ""; }
    std::int64_t getCategoryBidFor(int index) const { return has(index) ? categories_[index].bid : 0; }
    std::int64_t totalBid() const;
    // Those that have a bid.
    std::vector<YarvelCategoryBids> getBidToCategoryVector() const;

    // Each tells whether it was done. A whole unit is taken back, also from a smaller bid.
    bool bidOnCategoryAt(int index, std::int64_t unit);
    bool substractBid(int index, std::int64_t unit);
    // Place by place, as far as both lists go.
    void keepBidsOf(const CategoryBids& earlier);

    // The amounts become those of the table, and nothing where it has not chosen.
    void takeFinalCategories(const std::vector<YarvelCategoryBids>& finals);
    std::optional<int> firstNotAmong(const std::vector<YarvelCategoryBids>& finals) const;
    void remove(int index);
    // Removes the first that was not chosen; false when there is none.
    bool checkAndRemoveCategory(const std::vector<YarvelCategoryBids>& finals);

private:
    void populateCategoryVector(const std::vector<YarvelCategoryInfo>& offered, int listLength);
    void populateCategoryBidVector(const std::vector<YarvelCategoryInfo>& offered);
    bool has(int index) const { return index >= 0 && index < size(); }

    std::vector<Category> categories_;
};

}  // namespace lobby
