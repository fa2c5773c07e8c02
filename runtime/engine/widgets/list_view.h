#pragma once

#include <map>
#include <vector>

#include "engine/widgets/scroll_area.h"

// A scrolled list that builds only the rows in view. A layer is its source and delegate, beside its base
// class; neither is owned, and when they are gone the list keeps still.
namespace engine {

class ListView;

// Placed by its lower left corner, scaled about its middle.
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
    // Null leaves a gap. list.freeRow() gives one to fill anew.
    virtual Ref<ListRow> makeRow(ListView& list, int index) = 0;

protected:
    ~ListSource() = default;
};

class ListDelegate {
public:
    virtual void rowTouched(ListView& list, ListRow& row) = 0;

protected:
    ~ListDelegate() = default;
};

class ListView : public ScrollArea {
public:
    // Vertical with row 0 on top, or horizontal with row 0 at the left.
    ListView(ListSource* source, Size viewSize, Direction direction = Direction::Vertical);

    void setDelegate(ListDelegate* delegate) { delegate_ = delegate; }

    // Asks for number and sizes anew and shows the first row. The rows in view are there when it returns,
    // unless the source itself calls it while it is being asked: then they are in the next frame step. A
    // list that nobody loaded does it when it enters the stage.
    void reload();
    // Builds row `index` anew when it is in view.
    void updateRow(int index);

    // Null when it is not in view.
    ListRow* row(int index) const;
    // One that left the view, with its children and their tags; or null.
    Ref<ListRow> freeRow();

    void enter() override;
    void leave() override;

private:
    void scrolled() override;
    void tapped(const Touch& touch) override;

    float along(Size size) const { return direction() == Direction::Vertical ? size.height : size.width; }
    float startOf(int index) const { return index == 0 ? 0 : places_[index - 1].end; }
    // The row at a distance from the list's start; the row count when there is none.
    int rowAt(float distance) const;
    int rowAt(Vec2 worldPoint) const;
    std::pair<int, int> rowsInView() const;
    void setInnerLength();
    void placeRow(int index, ListRow& row);
    void askForSizes();
    void makeRow(int index);
    void free(const Ref<ListRow>& row);

    Weak<ListSource> source_;
    Weak<ListDelegate> delegate_;
    struct Place {
        Size size;
        float end;  // counted from the list's start
    };
    std::vector<Place> places_;
    // Those in view; null where the source left a gap.
    std::map<int, Ref<ListRow>> rows_;
    std::vector<Ref<ListRow>> freeRows_;
    bool loaded_ = false;
    // While the source is being asked or rows are on the move, nothing more is asked.
    bool busy_ = false;
};

}  // namespace engine
