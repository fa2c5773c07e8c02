/*
 * Keeps the categories in one vector, whose index identifies a category in most methods. The
 * constructor takes the names first and then the stored bids from the same list. Later,
 * applyFinalCategories() matches by name and overwrites the bids, so totalBid() must be read
 * before it if the player's own total is needed. checkAndRemoveCategory() then shortens the list
 * by one category per call.
 */
#include "lobby/bidding/category_bids.h"

#include <algorithm>

#include "platform/text/read_number.h"
#include "widgets/kit/texts.h"

namespace lobby {
namespace {

// Larger amounts from the server are reduced to this value, so that their sum cannot overflow.
constexpr std::int64_t kHighestBid = 1'000'000'000'000;

std::int64_t readAmount(const std::string& text) {
    // The lower limit turns a negative amount into 0, which counts as no bid.
    return std::clamp<std::int64_t>(quobi::readInt64(text), 0, kHighestBid);
}

}  // namespace

CategoryBids::CategoryBids(const std::vector<YarvelCategoryInfo>& offeredCategories, int maxCategoryCount) {
    populateCategoryVector(offeredCategories, maxCategoryCount);
    populateCategoryBidVector(offeredCategories);
}

void CategoryBids::populateCategoryVector(const std::vector<YarvelCategoryInfo>& offeredCategories,
                                          int maxCategoryCount) {
    for (const YarvelCategoryInfo& info : offeredCategories) {
        if (size() < maxCategoryCount) categories_.push_back({info.name, info.url});
    }
}

void CategoryBids::populateCategoryBidVector(const std::vector<YarvelCategoryInfo>& offeredCategories) {
    // The same index fits both lists, because populateCategoryVector() has copied the offered
    // categories from the front without gaps. It must therefore run first.
    for (int index = 0; has(index); ++index)
        categories_[index].bid = readAmount(offeredCategories[index].previousBidAmount);
}

std::string CategoryBids::getCategoryNameFor(int index) const {
    // An unnamed category at index 0 becomes "CATEGORY 1". An index out of range gets such a name,
    // too.
    const bool isNamed = has(index) && !categories_[index].name.empty();
    return toUpperCase(isNamed ? categories_[index].name : "Category " + std::to_string(index + 1));
}

std::int64_t CategoryBids::totalBid() const {
    std::int64_t total = 0;
    for (const Category& category : categories_) total += category.bid;
    return total;
}

std::vector<YarvelCategoryBids> CategoryBids::getBidToCategoryVector() const {
    std::vector<YarvelCategoryBids> bids;
    for (const Category& category : categories_) {
        // Sends the name as it was received, not the capitals of getCategoryNameFor().
        if (category.bid > 0) bids.push_back({category.name, std::to_string(category.bid)});
    }
    return bids;
}

bool CategoryBids::bidOnCategoryAt(int index, std::int64_t amount) {
    if (!has(index) || amount <= 0) return false;
    categories_[index].bid += amount;
    return true;
}

bool CategoryBids::subtractBid(int index, std::int64_t amount) {
    // Also rejects an index out of range, for which getCategoryBidFor() returns 0.
    if (getCategoryBidFor(index) <= 0 || amount <= 0) return false;
    categories_[index].bid = std::max<std::int64_t>(categories_[index].bid - amount, 0);
    return true;
}

void CategoryBids::copyBidsFrom(const CategoryBids& previousBids) {
    // Stops at the end of the shorter list, so additional categories keep the bids they already
    // have.
    for (int index = 0; has(index) && previousBids.has(index); ++index) {
        categories_[index].bid = previousBids.categories_[index].bid;
    }
}

void CategoryBids::applyFinalCategories(const std::vector<YarvelCategoryBids>& finalCategories) {
    // Clearing all bids first leaves 0 on each category that the loop below doesn't find. Chosen
    // names that aren't in the list are skipped.
    for (Category& category : categories_) category.bid = 0;
    for (const YarvelCategoryBids& chosen : finalCategories) {
        const auto found = std::ranges::find(categories_, chosen.category, &Category::name);
        if (found != categories_.end()) found->bid = readAmount(chosen.amount);
    }
}

std::optional<int> CategoryBids::findFirstUnchosenCategory(
    const std::vector<YarvelCategoryBids>& finalCategories) const {
    for (int index = 0; has(index); ++index) {
        if (std::ranges::count(finalCategories, categories_[index].name, &YarvelCategoryBids::category) == 0)
            return index;
    }
    return std::nullopt;
}

void CategoryBids::remove(int index) {
    // Later categories move down by one, so indexes stored before this call may point to a
    // different category.
    if (has(index)) categories_.erase(categories_.begin() + index);
}

bool CategoryBids::checkAndRemoveCategory(const std::vector<YarvelCategoryBids>& finalCategories) {
    // With A, B, C, D in the list and B, D chosen, the first call removes A, the second removes C,
    // and the third returns false.
    const std::optional<int> index = findFirstUnchosenCategory(finalCategories);
    if (index) remove(*index);
    return index.has_value();
}

}  // namespace lobby
