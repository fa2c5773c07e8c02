#include "lobby/bidding/category_list.h"

#include <algorithm>
#include <cmath>

#include "lobby/layout.h"
#include "widgets/panels/title_bar.h"

using namespace engine;

namespace lobby {
namespace {

constexpr float kTopGap = 100;    // room for the caption below the header
constexpr float kBottomGap = 72;  // room for the player's coins above the road
constexpr float kUndoOverhang = 30;

}  // namespace

float CategoryList::categoriesWidth() { return std::trunc(0.87f * visibleSize().width); }

CategoryList::CategoryList(CategoryBids& bids, RowHandler onTouched, RowHandler onUndo)
    : bids_(bids), onTouched_(std::move(onTouched)), onUndo_(std::move(onUndo)) {
    const float bottom = roadLayerHeight + kBottomGap;
    const Size size{categoriesWidth() + kUndoOverhang, TitleBar::topOfScreen().y - kTopGap - bottom};
    view_ = put(*this, create<ListView>(this, size), {(visibleSize().width - categoriesWidth()) / 2, bottom});
    view_->setDelegate(this);
    view_->setBounces(false);
}

void CategoryList::reload() {
    stopActions();
    isCollapsing_ = false;
    selectedCategoriesShown_ = false;
    view_->setTouchable(true);
    view_->reload();
}

float CategoryList::lowerEdge() const {
    return std::max(view_->y(), view_->bounds().top() - CategoryRow::kHeight * static_cast<float>(bids_.size()));
}

Ref<ListRow> CategoryList::makeRow(ListView&, int index) {
    const auto made = create<CategoryRow>(categoriesWidth(), bids_.getCategoryNameFor(index),
                                          bids_.getCategoryUrlFor(index), onUndo_);
    made->showBid(bids_.getCategoryBidFor(index));
    if (selectedCategoriesShown_) made->showSelected();
    return made;
}

void CategoryList::rowTouched(ListView&, ListRow& row) { onTouched_(static_cast<CategoryRow&>(row)); }

void CategoryList::animateCells(std::vector<YarvelCategoryBids> finals, std::function<void()> whenRowIsGone) {
    finals_ = std::move(finals);
    whenRowIsGone_ = std::move(whenRowIsGone);
    reload();
    if (!finals_.empty()) collapseNext();
    // Disables scrolling during the animation. If the player scrolled the animated row out of view, the animation would
    // stop.
    view_->setTouchable(!isCollapsing_);
}

void CategoryList::collapseNext() {
    const std::optional<int> index = bids_.firstNotAmong(finals_);
    CategoryRow* next = index ? row(*index) : nullptr;
    isCollapsing_ = next != nullptr;
    if (next) next->collapse([this, index] { categoryShrinkCallback(*index); });
}

void CategoryList::categoryShrinkCallback(int index) {
    bids_.remove(index);
    view_->reload();
    collapseNext();
    whenRowIsGone_();
}

void CategoryList::animateSelectedCells(int index, const CategoryRow::Pot& pot,
                                        const std::function<void()>& whenAllAreMarked) {
    CategoryRow* next = row(index);
    if (!next) return whenAllAreMarked();
    next->markSelected(pot, [=, this] {
        selectedCategoriesShown_ = true;
        animateSelectedCells(index + 1, pot, whenAllAreMarked);
    });
}

}  // namespace lobby
