/*
 * Shows a long page as a row of textured strips, of which only those near the view are kept.
 * scrolled notes the position and the direction; the scheduled drawStrips goes by them, takes over
 * a finished strip, drops the distant ones and asks for one that is missing. The page measures in
 * its own pixels from the top down, the inner node in points from the bottom up, so places are
 * scaled by kPointsPerPagePixel and turned over on the way between them.
 */
#include "engine/web/page_area.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/director.h"

namespace engine {
namespace {

// A page for phones is 400 of its pixels wide where the design has 640 points.
constexpr float kPointsPerPagePixel = 1.6f;
constexpr float kStripHeight = 480;    // in points: half a view, which a frame has time to take over
constexpr int kTallestPage = 100'000;  // in its pixels; the rest is cut off

// Pixels of the drawing for each point: a scale of 3.2 gives 2, so a strip whose top is at pixel
// 960 lies 480 points down.
float densityOf(const PageStrip& strip) { return strip.scale / kPointsPerPagePixel; }
float topOf(const PageStrip& strip) { return static_cast<float>(strip.top) / densityOf(strip); }

}  // namespace

PageArea::PageArea(LinkHandler linkTapped, std::function<void()> died)
    : ScrollArea({}, Direction::Vertical), linkTapped_(std::move(linkTapped)), died_(std::move(died)) {
    setBounces(false);
    schedule(&PageArea::drawStrips, 0);
}

Size PageArea::pageSize() const { return contentSize() * (1 / kPointsPerPagePixel); }

// Tops are multiples of a height in whole pixels, so neighbours meet without a gap. At 1.5 pixels
// per point a strip is 720 pixels high, strip 2 begins at 1440 and the scale is 2.4. No side is
// less than 1, which keeps the divisions by the height valid.
PageStrip PageArea::strip(int index) const {
    const float density = director().pixelsPerPoint();
    const auto pixels = [density](float points) { return std::max(1, static_cast<int>(std::ceil(points * density))); };
    const int down = pixels(kStripHeight);
    return {pixels(width()), index * down, down, density * kPointsPerPagePixel};
}

void PageArea::clear() {
    page_ = nullptr;
    strips_.clear();
    inner().removeAllChildren();
    setInnerSize(contentSize());
}

void PageArea::show(std::unique_ptr<RenderedPage> page, Image top) {
    clear();
    page_ = std::move(page);
    const float pagesHeight = std::clamp(page_->facts().height, 0, kTallestPage) * kPointsPerPagePixel;
    // Set before add is called, which measures the strip's place from the inner height.
    setInnerSize({width(), std::max(height(), pagesHeight)});
    setOffset(minOffset());
    add(page_->asked(), std::move(top));
}

void PageArea::scrolled() {
    const float before = std::exchange(top_, offset().y - minOffset().y);
    // A call that leaves the position as it was keeps the last direction.
    if (top_ != before) direction_ = top_ > before ? 1 : -1;
}

void PageArea::drawStrips() {
    if (!page_) return;
    // asked() names the strip of this picture until ask is called below, so the picture must be
    // taken first.
    if (auto picture = page_->takeStrip()) add(page_->asked(), std::move(*picture));
    if (page_->hasEnded()) return died_();
    // At 1.5 pixels per point, with the view 600 points down and 960 high, its edges fall into
    // strips 1 and 3, so 0 to 4 are kept.
    const auto indexAt = [&](float points) {
        return static_cast<int>((top_ + points) * director().pixelsPerPoint() / static_cast<float>(strip(0).height));
    };
    const int first = indexAt(0) - 1;
    const int last = indexAt(height()) + 1;
    std::erase_if(strips_, [&](const auto& shown) {
        const bool isFar = shown.first < first || shown.first > last;
        if (isFar) shown.second.sprite->removeFromParent();
        return isFar;
    });
    // Comes after the removal, so distant strips are let go even while another is being drawn.
    if (page_->isDrawing()) return;
    // With strips 0 to 4, the middle in 2 and a scroll downwards, the order is 2, 3, 4 and then 2,
    // 1, 0.
    for (const int way : {direction_, -direction_}) {
        for (int index = indexAt(height() / 2); index >= first && index <= last; index += way) {
            const PageStrip wanted = strip(index);
            const auto shown = strips_.find(index);
            // The whole strip is compared, so after a change of width or density it counts as
            // missing. The old picture stays in view until add replaces it.
            const bool isThere = shown != strips_.end() && shown->second.strip == wanted;
            const bool isOnPage = index >= 0 && topOf(wanted) < innerSize().height;
            if (isOnPage && !isThere) return page_->ask(wanted);
        }
    }
}

void PageArea::add(const PageStrip& strip, Image picture) {
    auto sprite = Sprite::fromTexture(create<Texture>(std::move(picture), densityOf(strip)));
    sprite->setAnchor({0, 1});
    sprite->setY(innerSize().height - topOf(strip));
    inner().addChild(sprite);
    // Reverses strip(): a top of 1440 and a height of 720 give index 2.
    Shown& shown = strips_[strip.top / strip.height];
    if (shown.sprite) shown.sprite->removeFromParent();  // one for other pixels
    shown = {strip, std::move(sprite)};
}

void PageArea::tapped(const Touch& touch) {
    if (!page_) return;
    const Vec2 point = inner().toNode(touch.location());
    // With an inner height of 3200, a tap at 320, 3040 is 160 points below the top, which is the
    // place 200, 100 on the page.
    const Vec2 place = Vec2{point.x, innerSize().height - point.y} * (1 / kPointsPerPagePixel);
    const auto& links = page_->facts().links;
    // The later one lies on top.
    const auto link =
        std::find_if(links.rbegin(), links.rend(), [&](const PageLink& each) { return each.place.contains(place); });
    if (link != links.rend()) linkTapped_(link->address);
}

std::optional<Vec2> PageArea::scrollToLink(std::string_view text) {
    if (!page_) return {};
    const auto& links = page_->facts().links;
    const auto link = std::ranges::find(links, text, &PageLink::text);
    if (link == links.end()) return {};
    const Vec2 place = link->place.middle() * kPointsPerPagePixel;
    const Vec2 point{place.x, innerSize().height - place.y};
    setOffset({0, height() / 2 - point.y});
    // Worked out after the scrolling, which moves the link in the world.
    return inner().toWorld(point);
}

}  // namespace engine
