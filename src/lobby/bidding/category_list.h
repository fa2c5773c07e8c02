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

    // `whenOnlyFinalsAreLeft` is not called when none had to go, or when the table has chosen what was not on offer.
    void animateCells(std::vector<YarvelCategoryBids> finals, std::function<void()> whenOnlyFinalsAreLeft);
    void animateSelectedCells(int index, const CategoryRow::Pot& pot, const std::function<void()>& whenAllAreMarked);

    int rowCount(engine::ListView&) override { return bids_.size(); }
    engine::Size rowSize(engine::ListView&, int) override { return {categoriesWidth(), CategoryRow::kHeight}; }
    engine::Ref<engine::ListRow> makeRow(engine::ListView& list, int index) override;
    void rowTouched(engine::ListView& list, engine::ListRow& row) override;

private:
    CategoryRow* row(int index) const { return engine::as<CategoryRow>(view_->row(index)); }
    bool collapseNext();
    void categoryShrinkCallback(int index);

    CategoryBids& bids_;
    RowHandler onTouched_;
    RowHandler onUndo_;
    engine::Ref<engine::ListView> view_;
    std::vector<YarvelCategoryBids> finals_;
    std::function<void()> whenOnlyFinalsAreLeft_;
    bool selectedCategoriesShown_ = false;
};

}  // namespace lobby
