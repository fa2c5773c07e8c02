#pragma once

#include <vector>

#include "engine/scroll_area.h"

// A scrolled list that builds only the rows in view. A layer is its source and delegate, beside its base
// class; neither is owned, and when they are gone the list keeps still.
namespace engine {

class ListView;

class ListRow : public Node {
public:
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

    // Asks for number and sizes anew and shows the first row. The rows in view are there when it returns. A
    // list that nobody loaded does it when it enters the stage.
    void reload();
    // Builds row `index` anew when it is in view.
    void updateRow(int index);
    // Takes the row out and renumbers the others, without asking the source.
    void removeRow(int index);

    // Null when it is not in view.
    ListRow* row(int index) const;
    // One that left the view, with its children, tags and names; or null.
    Ref<ListRow> freeRow();

    void enter() override;

private:
    Weak<ListSource> source_;
    Weak<ListDelegate> delegate_;
    std::vector<Ref<ListRow>> rows_;
    std::vector<Ref<ListRow>> freeRows_;
    bool loaded_ = false;
};

}  // namespace engine
