#include "engine/widgets/list_view.h"

#include <algorithm>
#include <utility>

namespace engine {
namespace {

// More rows than any list shows at once. Without this limit, a list whose source never reuses a row would keep every
// old row.
constexpr std::size_t kMostFreeRows = 30;

class Busy {
public:
    explicit Busy(bool& flag) : flag_(flag), before_(std::exchange(flag, true)) {}
    ~Busy() { flag_ = before_; }
    Busy(const Busy&) = delete;
    Busy& operator=(const Busy&) = delete;

private:
    bool& flag_;
    bool before_;
};

}  // namespace

ListRow::ListRow() {
    setAnchor({0.5f, 0.5f});
    setAnchorCounts(false);
}

ListView::ListView(ListSource* source, Size viewSize, Direction direction)
    : ScrollArea(viewSize, direction), source_(source) {}

void ListView::reload() {
    if (busy_) {
        loaded_ = false;
        inner().scheduleOnce("reload", 0, [this] { reload(); });
        return;
    }
    const Ref<ListView> kept = this;
    if (!source_) return;
    {
        const Busy busy(busy_);
        loaded_ = true;
        for (const auto& [index, row] : std::exchange(rows_, {})) free(row);
        askForSizes();
        setInnerLength();
    }
    setOffset({0, minOffset().y});
}

void ListView::askForSizes() {
    const auto held = source_.hold();
    places_.clear();
    const int count = source_->rowCount(*this);
    for (int i = 0; i < count && loaded_; ++i) {
        const Size size = source_->rowSize(*this, i);
        places_.push_back({size, startOf(i) + along(size)});
    }
}

void ListView::setInnerLength() {
    const float length = startOf(static_cast<int>(places_.size()));
    setInnerSize(direction() == Direction::Vertical ? Size{width(), length} : Size{length, height()});
}

void ListView::scrolled() {
    if (busy_) return;
    const Ref<ListView> kept = this;
    const Busy busy(busy_);
    // Determines the visible rows again after each new row, because the source may have scrolled or resized the list.
    while (loaded_ && source_) {
        const auto [first, end] = rowsInView();
        for (auto shown = rows_.begin(); shown != rows_.end();) {
            const auto [index, row] = *shown;
            const bool isOutOfView = index < first || index >= end;
            shown = isOutOfView ? rows_.erase(shown) : std::next(shown);
            if (isOutOfView) free(row);
        }
        int missing = first;
        while (missing < end && rows_.contains(missing)) ++missing;
        if (missing == end) return;
        makeRow(missing);
    }
}

void ListView::makeRow(int index) {
    const auto held = source_.hold();
    const Ref<ListRow> row = source_->makeRow(*this, index);
    if (!loaded_) return free(row);
    rows_[index] = row;
    if (!row) return;
    row->setContentSize(places_[index].size);
    placeRow(index, *row);
    inner().addChild(row, index);
}

void ListView::placeRow(int index, ListRow& row) {
    row.index_ = index;
    const bool down = direction() == Direction::Vertical;
    row.setPosition(down ? Vec2{0, innerSize().height - places_[index].end} : Vec2{startOf(index), 0});
}

void ListView::free(const Ref<ListRow>& row) {
    if (!row) return;
    // Removes the row without clean-up, so that its buttons and actions work when it is shown again.
    row->removeFromParent(CleanUp::No);
    if (freeRows_.size() < kMostFreeRows) freeRows_.push_back(row);
}

Ref<ListRow> ListView::freeRow() {
    if (freeRows_.empty()) return nullptr;
    const Ref<ListRow> row = freeRows_.back();
    freeRows_.pop_back();
    return row;
}

void ListView::updateRow(int index) {
    const auto shown = rows_.find(index);
    if (shown == rows_.end()) return;
    const Ref<ListRow> row = shown->second;
    rows_.erase(shown);
    free(row);
    scrolled();
}

ListRow* ListView::row(int index) const {
    const auto shown = rows_.find(index);
    return shown == rows_.end() ? nullptr : shown->second.get();
}

void ListView::enter() {
    ScrollArea::enter();
    if (!loaded_) reload();
}

void ListView::leave() {
    // Destroys the reusable rows. They are not children, so the clean-up of the list does not reach them, and their
    // callbacks may keep the list alive.
    const auto dropped = std::exchange(freeRows_, {});
    ScrollArea::leave();
}

int ListView::rowAt(float distance) const {
    const auto row = std::ranges::upper_bound(places_, distance, {}, &Place::end);
    return static_cast<int>(row - places_.begin());
}

int ListView::rowAt(Vec2 worldPoint) const {
    const Vec2 point = inner().toNode(worldPoint);
    const float distance = direction() == Direction::Vertical ? innerSize().height - point.y : point.x;
    return distance < 0 ? -1 : rowAt(distance);
}

std::pair<int, int> ListView::rowsInView() const {
    const float start = direction() == Direction::Vertical ? offset().y - minOffset().y : -offset().x;
    const int count = static_cast<int>(places_.size());
    const int first = rowAt(start);
    int end = first;
    while (end < count && startOf(end) < start + along(contentSize())) ++end;
    return {first, end};
}

void ListView::tapped(const Touch& touch) {
    const int index = rowAt(touch.location());
    const Ref<ListRow> touched = row(index);
    if (!touched || index != rowAt(touch.start()) || !delegate_) return;
    const auto held = delegate_.hold();
    delegate_->rowTouched(*this, *touched);
}

}  // namespace engine
