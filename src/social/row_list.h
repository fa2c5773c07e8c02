#pragma once

#include <functional>
#include <vector>

#include "engine/widgets/list_view.h"
#include "engine/widgets/menu.h"

// The scrollable list of the social panels. It never reuses rows: a row that leaves the view is deleted, and its
// picture downloads are cancelled. Otherwise a late picture could appear in another player's row. The anchor of the
// list is its lower left corner.
class RowList : public engine::Node, public engine::ListSource, public engine::ListDelegate {
public:
    struct Rows {
        std::function<int()> count;
        std::function<float(int index)> height;
        std::function<engine::Ref<engine::ListRow>(int index)> make;
        std::function<void(int index)> touched = nullptr;
    };

    RowList(engine::Size size, Rows rows);

    // Call one of these functions whenever the data of the rows has changed.
    void reload();
    void refresh();

    void showEnd();
    // Scrolls smoothly until the point at `distanceFromTop` in the list is at the bottom of the view, or until the list
    // cannot scroll further.
    void glideToShow(float length);

    template <typename Row>
    std::vector<Row*> rowsInView() const {
        std::vector<Row*> rows;
        for (int index = 0, count = rows_.count(); index < count; ++index) {
            if (auto* row = engine::as<Row>(view_->row(index))) rows.push_back(row);
        }
        return rows;
    }

private:
    int rowCount(engine::ListView&) override { return rows_.count(); }
    engine::Size rowSize(engine::ListView&, int index) override { return {width(), rows_.height(index)}; }
    engine::Ref<engine::ListRow> makeRow(engine::ListView&, int index) override;
    void rowTouched(engine::ListView&, engine::ListRow& row) override;
    void dropFreeRows();

    Rows rows_;
    engine::Ref<engine::ListView> view_;
};
