#include "social/row_list.h"

#include "widgets/kit.h"

using namespace engine;

RowList::RowList(Size size, Rows rows) : rows_(std::move(rows)) {
    setContentSize(size);
    view_ = put(*this, create<ListView>(this, size));
    view_->setDelegate(this);
}

void RowList::reload() {
    view_->reload();
    dropFreeRows();
}

void RowList::refresh() {
    reloadKeepingOffset(*view_);
    dropFreeRows();
}

void RowList::showEnd() { view_->setOffset(view_->maxOffset()); }

void RowList::glideToShow(float length) { view_->scrollTo({0, length - view_->innerSize().height}); }

Ref<ListRow> RowList::makeRow(ListView&, int index) {
    dropFreeRows();
    return rows_.make(index);
}

void RowList::rowTouched(ListView&, ListRow& row) {
    if (rows_.touched) rows_.touched(row.index());
}

void RowList::dropFreeRows() {
    while (view_->freeRow()) continue;
}
