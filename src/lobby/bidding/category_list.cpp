/*
 * Lays out the scrolling rows and drives two animations that go through them one at a time. Rows
 * are built on demand from the CategoryBids shared with the owner, so a removal there needs a
 * reload before a row is looked up by index again. Each animation is a chain: the callback of one
 * row starts the next, until no suitable row is found.
 */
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

// Truncates to whole points: a visible width of 750 gives 652.5, and so 652.
float CategoryList::categoriesWidth() { return std::trunc(0.87f * visibleSize().width); }

CategoryList::CategoryList(CategoryBids& bids, RowHandler onTouched, RowHandler onUndo)
    : bids_(bids), onTouched_(std::move(onTouched)), onUndo_(std::move(onUndo)) {
    const float bottom = roadLayerHeight + kBottomGap;
    // The view is 30 points wider than its rows, which leaves room for the undo button. The
    // button's center lies only 10 points inside the row's right edge.
    const Size size{categoriesWidth() + kUndoOverhang, TitleBar::positionAtTopOfScreen().y - kTopGap - bottom};
    listView_ = put(*this, create<ListView>(this, size), {(visibleSize().width - categoriesWidth()) / 2, bottom});
    listView_->setDelegate(this);
    listView_->setBounces(false);
}

void CategoryList::reload() {
    stopActions();
    isCollapsingRows_ = false;
    showsCheckMarks_ = false;
    listView_->setTouchable(true);
    listView_->reload();
}

float CategoryList::bottomEdge() const {
    // With the top at 900 and the view's lower edge at 300, three rows end at 630. Eight rows
    // would end at 180, so 300 is returned.
    return std::max(listView_->y(),
                    listView_->bounds().top() - CategoryRow::kHeight * static_cast<float>(bids_.size()));
}

Ref<ListRow> CategoryList::makeRow(ListView&, int index) {
    const auto made = create<CategoryRow>(categoriesWidth(), bids_.getCategoryNameFor(index),
                                          bids_.getCategoryUrlFor(index), onUndo_);
    made->showBid(bids_.getCategoryBidFor(index));
    // Rows built after the first mark was set get theirs at once.
    if (showsCheckMarks_) made->showCheckMark();
    return made;
}

void CategoryList::onRowTapped(ListView&, ListRow& row) { onTouched_(static_cast<CategoryRow&>(row)); }

void CategoryList::animateCells(std::vector<YarvelCategoryBids> finalCategories, std::function<void()> onRowRemoved) {
    finalCategories_ = std::move(finalCategories);
    onRowRemoved_ = std::move(onRowRemoved);
    // Must come before collapseNextRow(), because it clears isCollapsingRows_.
    reload();
    if (!finalCategories_.empty()) collapseNextRow();
    // Disables scrolling if rows collapse. Otherwise the player could scroll the collapsing row out of view, and its
    // animation would stop.
    listView_->setTouchable(!isCollapsingRows_);
}

void CategoryList::collapseNextRow() {
    const std::optional<int> index = bids_.findFirstUnchosenCategory(finalCategories_);
    CategoryRow* next = index ? row(*index) : nullptr;
    isCollapsingRows_ = next != nullptr;
    if (next) next->collapse([this, index] { categoryShrinkCallback(*index); });
}

void CategoryList::categoryShrinkCallback(int index) {
    // The list reads its row count from bids_, so the category goes first, then the rows are
    // rebuilt, and only then can the next index be looked up.
    bids_.remove(index);
    listView_->reload();
    collapseNextRow();
    // Called last, so that isCollapsingRows() already tells the handler whether another row
    // follows.
    onRowRemoved_();
}

void CategoryList::animateSelectedCells(int index, const CategoryRow::CoinTarget& pot,
                                        const std::function<void()>& onAllMarked) {
    CategoryRow* next = row(index);
    // The first index without a row ends the chain.
    if (!next) return onAllMarked();
    next->animateSelection(pot, [=, this] {
        showsCheckMarks_ = true;
        animateSelectedCells(index + 1, pot, onAllMarked);
    });
}

}  // namespace lobby
