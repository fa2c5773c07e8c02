#pragma once

#include <map>
#include <vector>

#include "engine/widgets/scroll_area.h"

// A scrollable list that creates only the visible rows. Usually the node that contains the list is its source, and
// often also its delegate. The list owns neither of them.
namespace engine {

class ListView;

// A row is positioned by its lower left corner, but scaled around its center.
class ListRow : public Node {
public:
    ListRow();
    int index() const { return index_; }

private:
    friend class ListView;
    int index_ = 0;
};

class ListSource {
public:
    virtual int rowCount(ListView& list) = 0;
    virtual Size rowSize(ListView& list, int index) = 0;
    // Creates a row, or returns null for a gap. Call list.takeReusableRow() to fill an old row with new content
    // instead.
    virtual Ref<ListRow> makeRow(ListView& list, int index) = 0;

protected:
    ~ListSource() = default;
};

class ListDelegate {
public:
    virtual void onRowTapped(ListView& list, ListRow& row) = 0;

protected:
    ~ListDelegate() = default;
};

class ListView : public ScrollArea {
public:
    // Row 0 is at the top of a vertical list, and at the left of a horizontal one.
    ListView(ListSource* source, Size viewSize, Direction direction = Direction::Vertical);

    void setDelegate(ListDelegate* delegate) { delegate_ = delegate; }

    // Asks the source for the number and the sizes of the rows again, and scrolls to the first row. When the function
    // returns, the visible rows exist. If the source calls reload() while the list is asking for rows, the list reloads
    // in the next frame step instead. A list that has never been loaded is loaded when it enters the stage.
    void reload();
    // Creates the row again if it is visible.
    void updateRow(int index);

    // Returns null if the row is not visible or is a gap.
    ListRow* row(int index) const;
    // Returns a row that the list no longer shows, so that the source can reuse it. The row still has its old children.
    // Returns null if there is no such row.
    Ref<ListRow> takeReusableRow();

    void onEnterStage() override;
    void onLeaveStage() override;

private:
    void onScrolled() override;
    void onTapped(const Touch& touch) override;

    float lengthInScrollDirection(Size size) const {
        return direction() == Direction::Vertical ? size.height : size.width;
    }
    float rowStart(int index) const { return index == 0 ? 0 : rowExtents_[index - 1].end; }
    // Returns the index of the row at this distance from the start of the list, or the number of rows if the list is
    // shorter.
    int rowIndexAt(float distance) const;
    int rowIndexAt(Vec2 worldPoint) const;
    std::pair<int, int> visibleRowRange() const;
    void updateInnerSize();
    void positionRow(int index, ListRow& row);
    void loadRowSizes();
    void addRow(int index);
    void recycleRow(const Ref<ListRow>& row);

    Weak<ListSource> source_;
    Weak<ListDelegate> delegate_;
    struct RowExtent {
        Size size;
        float end;  // distance from the start of the list
    };
    std::vector<RowExtent> rowExtents_;
    // The visible rows by index. Null for a gap.
    std::map<int, Ref<ListRow>> visibleRows_;
    std::vector<Ref<ListRow>> reusableRows_;
    bool isLoaded_ = false;
    // True while the list updates its rows. Prevents nested updates.
    bool isUpdating_ = false;
};

}  // namespace engine
