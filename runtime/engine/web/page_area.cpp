#include "engine/web/page_area.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/director.h"

namespace engine {
namespace {

// A page for phones is 400 of its pixels wide where the design has 640 points.
constexpr float kPointsPerPagePixel = 1.6f;
constexpr int kStripPixels = 256;

float stripHeight() { return kStripPixels / director().pixelsPerPoint(); }

}  // namespace

PageArea::PageArea(LinkHandler linkTapped) : ScrollArea({}, Direction::Vertical), linkTapped_(std::move(linkTapped)) {
    setBounces(false);
}

Size PageArea::pageSize() const { return contentSize() * (1 / kPointsPerPagePixel); }

void PageArea::show(std::unique_ptr<Page> page) {
    page_ = nullptr;
    strips_.clear();
    inner().removeAllChildren();
    setInnerSize({width(), std::max(height(), page ? page->height() * kPointsPerPagePixel : 0)});
    page_ = std::move(page);
    setOffset(minOffset());
}

void PageArea::scrolled() {
    if (!page_ || width() < 1) return;
    const float scrolledBy = offset().y - minOffset().y;
    const int first = static_cast<int>(scrolledBy / stripHeight());
    const int last = static_cast<int>((scrolledBy + height()) / stripHeight());
    std::erase_if(strips_, [&](const auto& strip) {
        const bool isFar = strip.first < first - 1 || strip.first > last + 1;
        if (isFar) strip.second->removeFromParent();
        return isFar;
    });
    int missing = first;
    while (strips_.contains(missing)) ++missing;
    if (missing > last) return;
    inner().addChild(strips_[missing] = makeStrip(missing));
    // One in a frame: each takes a third of it.
    scheduleOnce("strips", 0, [this] { scrolled(); });
}

Ref<Sprite> PageArea::makeStrip(int index) const {
    const float density = director().pixelsPerPoint();
    Image picture = page_->picture(static_cast<int>(std::ceil(width() * density)), index * kStripPixels, kStripPixels,
                                   density * kPointsPerPagePixel);
    auto strip = Sprite::fromTexture(create<Texture>(std::move(picture), density));
    strip->setAnchor({0, 1});
    strip->setY(innerSize().height - static_cast<float>(index) * stripHeight());
    return strip;
}

void PageArea::tapped(const Touch& touch) {
    if (!page_) return;
    const Vec2 point = inner().toNode(touch.location());
    const std::string link = page_->linkAt(Vec2{point.x, innerSize().height - point.y} * (1 / kPointsPerPagePixel));
    if (!link.empty()) linkTapped_(link);
}

std::optional<Vec2> PageArea::scrollToLink(std::string_view text) {
    const auto place = page_ ? page_->placeOfLink(text) : std::nullopt;
    if (!place) return {};
    const Vec2 point{place->x * kPointsPerPagePixel, innerSize().height - place->y * kPointsPerPagePixel};
    setOffset({0, height() / 2 - point.y});
    return inner().toWorld(point);
}

}  // namespace engine
