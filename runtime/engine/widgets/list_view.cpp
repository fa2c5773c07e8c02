/*
 * Turns the scroll offset into a range of row indexes and keeps that range filled with rows from
 * the source. reload() first stores the size and end distance of the rows, and a binary search
 * over these ends then finds the first visible row. Changes of the offset arrive in onScrolled(),
 * which recycles rows outside the range and adds missing ones. While the source is being asked,
 * isUpdating_ blocks nested updates, and a cleared isLoaded_ tells the running loops to stop.
 */
#include "engine/widgets/list_view.h"

#include <algorithm>
#include <utility>

namespace engine {
namespace {

// Without this limit, a list whose source never reuses a row would keep every old row.
constexpr std::size_t kMaxReusableRows = 30;

// Restores the flag on every way out of a block, including the early return in onScrolled().
class UpdateGuard {
public:
    explicit UpdateGuard(bool& flag) : flag_(flag), previousValue_(std::exchange(flag, true)) {}
    ~UpdateGuard() { flag_ = previousValue_; }
    UpdateGuard(const UpdateGuard&) = delete;
    UpdateGuard& operator=(const UpdateGuard&) = delete;

private:
    bool& flag_;
    bool previousValue_;
};

}  // namespace

ListRow::ListRow() {
    setAnchor({0.5f, 0.5f});
    setAnchorAffectsPosition(false);
}

ListView::ListView(ListSource* source, Size viewSize, Direction direction)
    : ScrollArea(viewSize, direction), source_(source) {}

void ListView::reload() {
    if (isUpdating_) {
        // Stops the loops in loadRowSizes() and onScrolled(), so that the source is not asked
        // further about outdated rows.
        isLoaded_ = false;
        innerArea().scheduleOnce("reload", 0, [this] { reload(); });
        return;
    }
    // Declared before the guard and so released after it, because the guard still writes to a
    // member of the list.
    const Ref<ListView> kept = this;
    if (!source_) return;
    {
        const UpdateGuard busy(isUpdating_);
        isLoaded_ = true;
        for (const auto& [index, row] : std::exchange(visibleRows_, {})) recycleRow(row);
        loadRowSizes();
        updateInnerSize();
    }
    // Runs after the guard has ended. Otherwise onScrolled() would return at once and no rows
    // would be created.
    setOffset({0, minOffset().y});
}

void ListView::loadRowSizes() {
    const auto held = source_.lock();
    rowExtents_.clear();
    const int count = source_->rowCount(*this);
    for (int i = 0; i < count && isLoaded_; ++i) {
        const Size size = source_->rowSize(*this, i);
        // Stores running totals: heights of 40 and 60 give the ends 40 and 100.
        rowExtents_.push_back({size, rowStart(i) + lengthInScrollDirection(size)});
    }
}

void ListView::updateInnerSize() {
    const float length = rowStart(static_cast<int>(rowExtents_.size()));
    setInnerSize(direction() == Direction::Vertical ? Size{width(), length} : Size{length, height()});
}

void ListView::onScrolled() {
    if (isUpdating_) return;
    const Ref<ListView> kept = this;
    const UpdateGuard busy(isUpdating_);
    // Determines the visible rows again after each new row, because the source may have scrolled or resized the list.
    while (isLoaded_ && source_) {
        const auto [first, end] = visibleRowRange();
        for (auto shown = visibleRows_.begin(); shown != visibleRows_.end();) {
            // Copies the entry, because erasing it would otherwise release the row before
            // recycleRow() gets it.
            const auto [index, row] = *shown;
            const bool isOutOfView = index < first || index >= end;
            shown = isOutOfView ? visibleRows_.erase(shown) : std::next(shown);
            if (isOutOfView) recycleRow(row);
        }
        int missing = first;
        while (missing < end && visibleRows_.contains(missing)) ++missing;
        if (missing == end) return;
        addRow(missing);
    }
}

void ListView::addRow(int index) {
    const auto held = source_.lock();
    const Ref<ListRow> row = source_->makeRow(*this, index);
    if (!isLoaded_) return recycleRow(row);
    // Stores null for a gap too. Otherwise onScrolled() would find the index missing again and
    // never finish.
    visibleRows_[index] = row;
    if (!row) return;
    row->setContentSize(rowExtents_[index].size);
    positionRow(index, *row);
    innerArea().addChild(row, index);
}

void ListView::positionRow(int index, ListRow& row) {
    row.index_ = index;
    const bool down = direction() == Direction::Vertical;
    // Vertical distances count down from the top, but y counts up. With an inner height of 160, a
    // row that ends at 40 gets y = 120.
    row.setPosition(down ? Vec2{0, innerSize().height - rowExtents_[index].end} : Vec2{rowStart(index), 0});
}

void ListView::recycleRow(const Ref<ListRow>& row) {
    if (!row) return;
    // Removes the row without clean-up, so that its buttons and actions work when it is shown again.
    row->removeFromParent(CleanUp::No);
    if (reusableRows_.size() < kMaxReusableRows) reusableRows_.push_back(row);
}

Ref<ListRow> ListView::takeReusableRow() {
    if (reusableRows_.empty()) return nullptr;
    const Ref<ListRow> row = reusableRows_.back();
    reusableRows_.pop_back();
    return row;
}

void ListView::updateRow(int index) {
    const auto shown = visibleRows_.find(index);
    if (shown == visibleRows_.end()) return;
    const Ref<ListRow> row = shown->second;
    visibleRows_.erase(shown);
    recycleRow(row);
    // Finds the index missing and asks for the row again. During an update this call does nothing,
    // and the loop already running fills the place.
    onScrolled();
}

ListRow* ListView::row(int index) const {
    const auto shown = visibleRows_.find(index);
    return shown == visibleRows_.end() ? nullptr : shown->second.get();
}

void ListView::onEnterStage() {
    ScrollArea::onEnterStage();
    if (!isLoaded_) reload();
}

void ListView::onLeaveStage() {
    // Destroys the reusable rows. They are not children, so the clean-up of the list does not reach them, and their
    // callbacks may keep the list alive.
    const auto dropped = std::exchange(reusableRows_, {});
    ScrollArea::onLeaveStage();
}

int ListView::rowIndexAt(float distance) const {
    // Finds the first row that ends beyond the distance. With the ends 40 and 100, a distance of
    // 40 belongs to row 1.
    const auto row = std::ranges::upper_bound(rowExtents_, distance, {}, &RowExtent::end);
    return static_cast<int>(row - rowExtents_.begin());
}

int ListView::rowIndexAt(Vec2 worldPoint) const {
    const Vec2 point = innerArea().toNode(worldPoint);
    const float distance = direction() == Direction::Vertical ? innerSize().height - point.y : point.x;
    return distance < 0 ? -1 : rowIndexAt(distance);
}

std::pair<int, int> ListView::visibleRowRange() const {
    const float start = direction() == Direction::Vertical ? offset().y - minOffset().y : -offset().x;
    const int count = static_cast<int>(rowExtents_.size());
    const int first = rowIndexAt(start);
    // With the ends 40, 100 and 160, a start of 45 and a view length of 50, only row 1 starts
    // before 95, so the result is {1, 2}.
    int end = first;
    while (end < count && rowStart(end) < start + lengthInScrollDirection(contentSize())) ++end;
    return {first, end};
}

void ListView::onTapped(const Touch& touch) {
    const int index = rowIndexAt(touch.location());
    const Ref<ListRow> touched = row(index);
    // A tap counts only if it starts and ends on the same row. Points outside the list find no
    // row.
    if (!touched || index != rowIndexAt(touch.start()) || !delegate_) return;
    const auto held = delegate_.lock();
    delegate_->onRowTapped(*this, *touched);
}

}  // namespace engine
