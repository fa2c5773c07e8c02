#pragma once

#include <functional>
#include <vector>

#include "lobby/bidding/category_bids.h"
#include "lobby/bidding/category_row.h"

namespace lobby {

// The scrolling list of categories. It uses the CategoryBids of its owner. When the table has chosen its categories,
// the rows of all other categories collapse one by one, and these categories are removed from the CategoryBids.
class CategoryList : public engine::Node, public engine::ListSource, public engine::ListDelegate {
public:
    using RowHandler = std::function<void(CategoryRow&)>;

    static float categoriesWidth();

    // The rows are placed between the caption and the player's coins.
    CategoryList(CategoryBids& bids, RowHandler onTouched, RowHandler onUndo);

    // Rebuilds all rows without check marks, and scrolls to the top.
    void reload();
    // Returns the lower edge of the last row. If the rows do not fit into the view, returns the view's lower edge.
    float bottomEdge() const;

    // Removes the rows of the categories that the table has not chosen, one by one. `onRowRemoved` is called for each
    // removed row, after the next row has begun to collapse.
    void animateCells(std::vector<YarvelCategoryBids> finalCategories, std::function<void()> onRowRemoved);
    bool isCollapsingRows() const { return isCollapsingRows_; }
    // Returns whether no row is collapsing, and as many categories are left as the table has chosen.
    bool hasOnlyFinalCategories() const { return !isCollapsingRows_ && bids_.size() == std::ssize(finalCategories_); }
    void animateSelectedCells(int index, const CategoryRow::CoinTarget& pot, const std::function<void()>& onAllMarked);

    int rowCount(engine::ListView&) override { return bids_.size(); }
    engine::Size rowSize(engine::ListView&, int) override { return {categoriesWidth(), CategoryRow::kHeight}; }
    engine::Ref<engine::ListRow> makeRow(engine::ListView& list, int index) override;
    void onRowTapped(engine::ListView& list, engine::ListRow& row) override;

private:
    CategoryRow* row(int index) const { return engine::as<CategoryRow>(listView_->row(index)); }
    void collapseNextRow();
    void categoryShrinkCallback(int index);

    CategoryBids& bids_;
    RowHandler onTouched_;
    RowHandler onUndo_;
    engine::Ref<engine::ListView> listView_;
    std::vector<YarvelCategoryBids> finalCategories_;
    std::function<void()> onRowRemoved_;
    bool isCollapsingRows_ = false;
    bool showsCheckMarks_ = false;
};

}  // namespace lobby
