#pragma once

#include <functional>
#include <vector>

#include "lobby/bidding/category_bids.h"
#include "lobby/bidding/category_row.h"

namespace lobby {

// The scrolled list of the categories, which it is lent. When the table has chosen, the others collapse one by one and
// are removed from them; then those that are left are marked in turn.
class CategoryList : public engine::Node, public engine::ListSource, public engine::ListDelegate {
public:
    using RowHandler = std::function<void(CategoryRow&)>;

    static float categoriesWidth();

    // It places itself, between the caption and the road.
    CategoryList(CategoryBids& bids, RowHandler onTouched, RowHandler onUndo);

    // From the top, in plain form.
    void reload();
    // Of the last row, or of the view when the rows go on beyond it.
    float lowerEdge() const;

    // `whenRowIsGone` is told of each row, when the next one has begun to collapse.
    void animateCells(std::vector<YarvelCategoryBids> finals, std::function<void()> whenRowIsGone);
    bool isCollapsing() const { return isCollapsing_; }
    // Never when the table has chosen what was not on offer.
    bool areOnlyFinalsLeft() const { return !isCollapsing_ && bids_.size() == std::ssize(finals_); }
    void animateSelectedCells(int index, const CategoryRow::Pot& pot, const std::function<void()>& whenAllAreMarked);

    int rowCount(engine::ListView&) override { return bids_.size(); }
    engine::Size rowSize(engine::ListView&, int) override { return {categoriesWidth(), CategoryRow::kHeight}; }
    engine::Ref<engine::ListRow> makeRow(engine::ListView& list, int index) override;
    void rowTouched(engine::ListView& list, engine::ListRow& row) override;

private:
    CategoryRow* row(int index) const { return engine::as<CategoryRow>(view_->row(index)); }
    void collapseNext();
    void categoryShrinkCallback(int index);

    CategoryBids& bids_;
    RowHandler onTouched_;
    RowHandler onUndo_;
    engine::Ref<engine::ListView> view_;
    std::vector<YarvelCategoryBids> finals_;
    std::function<void()> whenRowIsGone_;
    bool isCollapsing_ = false;
    bool selectedCategoriesShown_ = false;
};

}  // namespace lobby
