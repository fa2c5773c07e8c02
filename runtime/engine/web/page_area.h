#pragma once

#include <functional>
#include <map>
#include <memory>

#include "engine/pictures/sprite.h"
#include "engine/web/rendered_page.h"
#include "engine/widgets/scroll_area.h"

// Shows a page and scrolls it. It has strips drawn in the pixels of the frame: those in view and one on each side, from
// the middle onwards in the finger's direction, since a hard fling would outrun any other order. It tells of tapped
// links, and when the page has died.
namespace engine {

class PageArea : public ScrollArea {
public:
    using LinkHandler = std::function<void(const std::string& address)>;

    PageArea(LinkHandler linkTapped, std::function<void()> died);

    // From its top, where this strip lies.
    void show(std::unique_ptr<RenderedPage> page, Image top);
    void clear();
    bool isDrawn() const { return !page_ || !page_->isDrawing(); }  // one strip is asked for after the other
    // Of the view, in pixels of the page.
    Size pageSize() const;
    // Counted from the top.
    PageStrip strip(int index) const;
    // The link's place in the world.
    std::optional<Vec2> scrollToLink(std::string_view text);

private:
    struct Shown {
        PageStrip strip;
        Ref<Sprite> sprite;
    };

    void scrolled() override;
    void tapped(const Touch& touch) override;
    void drawStrips();
    void add(const PageStrip& strip, Image picture);

    LinkHandler linkTapped_;
    std::function<void()> died_;
    std::unique_ptr<RenderedPage> page_;
    std::map<int, Shown> strips_;
    float top_ = 0;      // of the view, in points of the whole page
    int direction_ = 1;  // of the last scrolling: 1 is down
};

}  // namespace engine
