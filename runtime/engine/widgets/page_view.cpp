/*
 * Places pages side by side around a shown index, which may lie between two pages. Scrolling moves
 * this index step by step through positionPages(), while pageIndex_ keeps its old value until
 * onPageChanged() runs at the end.
 */
#include "engine/widgets/page_view.h"

#include <algorithm>

namespace engine {
namespace {

constexpr float kScrollSeconds = 0.1f;

}  // namespace

void PageView::addPage(Ref<Node> page) {
    if (!page) return;
    pages_.push_back(page);
    addChild(std::move(page));
    positionPages(static_cast<float>(pageIndex_));
}

void PageView::removePage(const Ref<Node>& page) {
    const auto found = std::ranges::find(pages_, page);
    if (found == pages_.end()) return;
    // Keeps its own reference, because the parameter may refer to an element of pages_ that
    // erase() changes.
    const Ref<Node> removed = *found;
    const int place = static_cast<int>(found - pages_.begin());
    pages_.erase(found);
    scrollAction_.stop();
    // Keeps the same page current if an earlier one goes. With three pages and index 2, removing
    // the first or the last gives 1.
    if (place < pageIndex_ || pageIndex_ == static_cast<int>(pages_.size())) pageIndex_ = std::max(pageIndex_ - 1, 0);
    removeChild(removed);
    this->positionPages(static_cast<float>(pageIndex_));
}

void PageView::scrollToPage(int index) {
    if (pages_.empty()) return;
    scrollAction_.stop();
    const int target = std::clamp(index, 0, static_cast<int>(pages_.size()) - 1);
    const auto turn = [this, from = static_cast<float>(pageIndex_), target](Node&) {
        return [this, from, target](float way) { positionPages(from + (static_cast<float>(target) - from) * way); };
    };
    scrollAction_ = run(sequence(tween(kScrollSeconds, turn), call([this, target] { onPageChanged(target); })));
}

void PageView::onPageChanged(int index) {
    pageIndex_ = index;
    // Calls a copy, because the handler may set another handler while it runs.
    const auto handler = pageChangedHandler_;
    if (handler) handler(*this);
}

void PageView::setContentSize(Size size) {
    Node::setContentSize(size);
    positionPages(static_cast<float>(pageIndex_));
}

void PageView::positionPages(float shownIndex) {
    for (std::size_t i = 0; i < pages_.size(); ++i) {
        // With a width of 320 and a shown index of 1.5, page 1 is at -160 and page 2 at 160.
        pages_[i]->setPosition({(static_cast<float>(i) - shownIndex) * width(), 0});
    }
}

}  // namespace engine
