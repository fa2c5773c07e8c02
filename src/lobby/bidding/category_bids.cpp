#include "lobby/bidding/category_bids.h"

#include <algorithm>

#include "platform/text/read_number.h"
#include "widgets/kit/texts.h"

namespace lobby {
namespace {

// More than any player owns, but small enough that sums of the server's numbers cannot overflow.
constexpr std::int64_t kHighestBid = 1'000'000'000'000;

std::int64_t readAmount(const std::string& text) {
    return std::clamp<std::int64_t>(quobi::readLongNumber(text), 0, kHighestBid);
}

}  // namespace

CategoryBids::CategoryBids(const std::vector<YarvelCategoryInfo>& offered, int listLength) {
    populateCategoryVector(offered, listLength);
    populateCategoryBidVector(offered);
}

void CategoryBids::populateCategoryVector(const std::vector<YarvelCategoryInfo>& offered, int listLength) {
    for (const YarvelCategoryInfo& info : offered) {
        if (size() < listLength) categories_.push_back({info.name, info.url});
    }
}

void CategoryBids::populateCategoryBidVector(const std::vector<YarvelCategoryInfo>& offered) {
    for (int index = 0; has(index); ++index) categories_[index].bid = readAmount(offered[index].previousBidAmount);
}

std::string CategoryBids::getCategoryNameFor(int index) const {
    const bool isNamed = has(index) && !categories_[index].name.empty();
    return inCapitals(isNamed ? categories_[index].name : "Category " + std::to_string(index + 1));
}

std::int64_t CategoryBids::totalBid() const {
    std::int64_t total = 0;
    for (const Category& category : categories_) total += category.bid;
    return total;
}

std::vector<YarvelCategoryBids> CategoryBids::getBidToCategoryVector() const {
    std::vector<YarvelCategoryBids> bids;
    for (const Category& category : categories_) {
        if (category.bid > 0) bids.push_back({category.name, std::to_string(category.bid)});
    }
    return bids;
}

bool CategoryBids::bidOnCategoryAt(int index, std::int64_t unit) {
    if (!has(index) || unit <= 0) return false;
    categories_[index].bid += unit;
    return true;
}

bool CategoryBids::substractBid(int index, std::int64_t unit) {
    if (getCategoryBidFor(index) <= 0 || unit <= 0) return false;
    categories_[index].bid = std::max<std::int64_t>(categories_[index].bid - unit, 0);
    return true;
}

void CategoryBids::keepBidsOf(const CategoryBids& earlier) {
    for (int index = 0; has(index) && earlier.has(index); ++index) {
        categories_[index].bid = earlier.categories_[index].bid;
    }
}

void CategoryBids::takeFinalCategories(const std::vector<YarvelCategoryBids>& finals) {
    for (Category& category : categories_) category.bid = 0;
    for (const YarvelCategoryBids& chosen : finals) {
        const auto found = std::ranges::find(categories_, chosen.category, &Category::name);
        if (found != categories_.end()) found->bid = readAmount(chosen.amount);
    }
}

std::optional<int> CategoryBids::firstNotAmong(const std::vector<YarvelCategoryBids>& finals) const {
    for (int index = 0; has(index); ++index) {
        if (std::ranges::count(finals, categories_[index].name, &YarvelCategoryBids::category) == 0) return index;
    }
    return std::nullopt;
}

void CategoryBids::remove(int index) {
    if (has(index)) categories_.erase(categories_.begin() + index);
}

bool CategoryBids::checkAndRemoveCategory(const std::vector<YarvelCategoryBids>& finals) {
    const std::optional<int> index = firstNotAmong(finals);
    if (index) remove(*index);
    return index.has_value();
}

}  // namespace lobby
