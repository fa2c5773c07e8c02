#pragma once

#include <functional>
#include <vector>

#include "engine/widgets/list_view.h"
#include "engine/widgets/menu.h"

// The scrolled list of the social panels. It never uses a row twice: one that leaves the view ends there, and its
// picture downloads with it, so no picture can land on another player's row. Placed by its lower left corner.
class RowList : public engine::Node, public engine::ListSource, public engine::ListDelegate {
public:
    struct Rows {
        std::function<int()> count;
        std::function<float(int index)> height;
        std::function<engine::Ref<engine::ListRow>(int index)> make;
        std::function<void(int index)> touched = nullptr;
    };

    RowList(engine::Size size, Rows rows);

    // Call one of these after every change of what the rows stand for.
    void reload();   // from the first row
    void refresh();  // as far from the top as it was

    void showEnd();
    // Until this much of the list lies above the view's lower edge, or as near to that as its ends allow.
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
