/*
 * Puts an engine list view behind a set of callbacks, and passes the view's questions about rows
 * on to them. Rows that the view keeps for reuse are thrown away before a row is made and after
 * each reload.
 */
#include "social/row_list.h"

#include "widgets/kit.h"

using namespace engine;

RowList::RowList(Size size, Callbacks callbacks) : callbacks_(std::move(callbacks)) {
    setContentSize(size);
    listView_ = put(*this, create<ListView>(this, size));
    listView_->setDelegate(this);
}

void RowList::reloadFromTop() {
    listView_->reload();
    deleteReusableRows();
}

void RowList::reloadKeepingScrollPosition() {
    reloadListKeepingScrollPosition(*listView_);
    deleteReusableRows();
}

void RowList::scrollToEnd() { listView_->setOffset(listView_->maxOffset()); }

// With a view 400 high, a point at 1000 gives the offset 600.
void RowList::scrollToReveal(float distanceFromTop) {
    listView_->scrollTo({0, distanceFromTop - listView_->innerSize().height});
}

Ref<ListRow> RowList::makeRow(ListView&, int index) {
    deleteReusableRows();
    return callbacks_.makeRow(index);
}

void RowList::onRowTapped(ListView&, ListRow& row) {
    if (callbacks_.onRowTapped) callbacks_.onRowTapped(row.index());
}

void RowList::deleteReusableRows() {
    while (listView_->takeReusableRow()) continue;
}
