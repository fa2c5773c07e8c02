#pragma once

#include <functional>
#include <map>
#include <memory>

#include "engine/pictures/sprite.h"
#include "engine/web/page.h"
#include "engine/widgets/scroll_area.h"

// Shows a page and scrolls it. Only the strips in view are drawn, in the pixels of the frame. It tells of tapped links.
namespace engine {

class PageArea : public ScrollArea {
public:
    using LinkHandler = std::function<void(const std::string& address)>;

    explicit PageArea(LinkHandler linkTapped);

    // From its top; null shows nothing.
    void show(std::unique_ptr<Page> page);
    // Of the view, in pixels of the page.
    Size pageSize() const;
    // The link's place in the world.
    std::optional<Vec2> scrollToLink(std::string_view text);

private:
    void scrolled() override;
    void tapped(const Touch& touch) override;
    Ref<Sprite> makeStrip(int index) const;

    LinkHandler linkTapped_;
    std::unique_ptr<Page> page_;
    std::map<int, Ref<Sprite>> strips_;  // counted from the top
};

}  // namespace engine
