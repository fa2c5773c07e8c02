#pragma once

#include <functional>
#include <vector>

#include "engine/scene/node.h"

// Scrolls between pages that lie side by side. Each page begins one width of the view after the previous page. The view
// can also have other children. It does not clip its pages, and does not react to touches.
namespace engine {

class PageView : public Node {
public:
    void addPage(Ref<Node> page);
    void removePage(const Ref<Node>& page);
    const std::vector<Ref<Node>>& pages() const { return pages_; }

    // Returns 0 if there are no pages.
    int pageIndex() const { return pageIndex_; }
    // Scrolls to the page in 0.1 s. Then changes pageIndex() and calls the handler.
    void scrollToPage(int index);
    void setPageChangedHandler(std::function<void(PageView&)> handler) { pageChangedHandler_ = std::move(handler); }

    void setContentSize(Size size) override;

private:
    void positionPages(float shownIndex);
    void onPageChanged(int index);

    std::vector<Ref<Node>> pages_;
    int pageIndex_ = 0;
    ActionHandle scrollAction_;
    std::function<void(PageView&)> pageChangedHandler_;
};

}  // namespace engine
