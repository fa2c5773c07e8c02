#pragma once

#include <functional>
#include <vector>

#include "engine/widgets/list_view.h"
#include "engine/widgets/menu.h"

// The scrollable list of the social panels. It never reuses rows. Otherwise a picture that arrives late could appear in
// another player's row. The anchor of the list is its lower left corner.
class RowList : public engine::Node, public engine::ListSource, public engine::ListDelegate {
public:
    struct Callbacks {
        std::function<int()> rowCount;
        std::function<float(int index)> rowHeight;
        std::function<engine::Ref<engine::ListRow>(int index)> makeRow;
        std::function<void(int index)> onRowTapped = nullptr;
    };

    RowList(engine::Size size, Callbacks callbacks);

    // These functions create all visible rows again.
    void reloadFromTop();
    void reloadKeepingScrollPosition();

    void scrollToEnd();
    // Scrolls smoothly until the point at `distanceFromTop` in the list is at the bottom of the view, or until the list
    // cannot scroll further.
    void scrollToReveal(float distanceFromTop);

    template <typename Row>
    std::vector<Row*> visibleRows() const {
        std::vector<Row*> rows;
        for (int index = 0, count = callbacks_.rowCount(); index < count; ++index) {
            if (auto* row = engine::as<Row>(listView_->row(index))) rows.push_back(row);
        }
        return rows;
    }

private:
    int rowCount(engine::ListView&) override { return callbacks_.rowCount(); }
    engine::Size rowSize(engine::ListView&, int index) override { return {width(), callbacks_.rowHeight(index)}; }
    engine::Ref<engine::ListRow> makeRow(engine::ListView&, int index) override;
    void onRowTapped(engine::ListView&, engine::ListRow& row) override;
    void deleteReusableRows();

    Callbacks callbacks_;
    engine::Ref<engine::ListView> listView_;
};
