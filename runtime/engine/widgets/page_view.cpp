#include "engine/widgets/page_view.h"

#include <algorithm>

namespace engine {
namespace {

constexpr float kTurnSeconds = 0.1f;

}  // namespace

void PageView::addPage(Ref<Node> page) {
    if (!page) return;
    pages_.push_back(page);
    addChild(std::move(page));
    place(static_cast<float>(index_));
}

void PageView::removePage(const Ref<Node>& page) {
    const auto found = std::ranges::find(pages_, page);
    if (found == pages_.end()) return;
    const Ref<Node> removed = *found;
    const int place = static_cast<int>(found - pages_.begin());
    pages_.erase(found);
    turning_.stop();
    if (place < index_ || index_ == static_cast<int>(pages_.size())) index_ = std::max(index_ - 1, 0);
    removeChild(removed);
    this->place(static_cast<float>(index_));
}

void PageView::scrollToPage(int index) {
    if (pages_.empty()) return;
    turning_.stop();
    const int target = std::clamp(index, 0, static_cast<int>(pages_.size()) - 1);
    const auto turn = [this, from = static_cast<float>(index_), target](Node&) {
        return [this, from, target](float way) { place(from + (static_cast<float>(target) - from) * way); };
    };
    turning_ = run(sequence(change(kTurnSeconds, turn), call([this, target] { turned(target); })));
}

void PageView::turned(int index) {
    index_ = index;
    const auto handler = pageTurned_;
    if (handler) handler(*this);
}

void PageView::setContentSize(Size size) {
    Node::setContentSize(size);
    place(static_cast<float>(index_));
}

void PageView::place(float shownIndex) {
    for (std::size_t i = 0; i < pages_.size(); ++i) {
        pages_[i]->setPosition({(static_cast<float>(i) - shownIndex) * width(), 0});
    }
}

}  // namespace engine
