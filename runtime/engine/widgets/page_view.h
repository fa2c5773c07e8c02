#pragma once

#include <functional>
#include <vector>

#include "engine/scene/node.h"

// Pages side by side, each as wide as the view, one at a time in place; and other children that are no
// pages. It clips nothing and hears no touches.
namespace engine {

class PageView : public Node {
public:
    void addPage(Ref<Node> page);
    void removePage(const Ref<Node>& page);
    const std::vector<Ref<Node>>& pages() const { return pages_; }

    // 0 when there is none.
    int pageIndex() const { return index_; }
    // Takes 0.1 s; then the index changes and the handler is called.
    void scrollToPage(int index);
    void setPageTurned(std::function<void(PageView&)> handler) { pageTurned_ = std::move(handler); }

    void setContentSize(Size size) override;

private:
    void place(float shownIndex);
    void turned(int index);

    std::vector<Ref<Node>> pages_;
    int index_ = 0;
    ActionRun turning_;
    std::function<void(PageView&)> pageTurned_;
};

}  // namespace engine
