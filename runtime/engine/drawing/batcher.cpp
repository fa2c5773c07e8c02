#include "engine/drawing/batcher.h"

#include <algorithm>
#include <cmath>

#include "engine/pictures/texture.h"
#include "engine/scene/node.h"

namespace engine {
namespace {

using Vertices = std::vector<PixelVertex>;

bool overlap(const Rect& a, const Rect& b) {
    return a.x < b.right() && b.x < a.right() && a.y < b.top() && b.y < a.top();
}

Rect around(const Rect& a, const Rect& b) {
    const float left = std::min(a.x, b.x);
    const float bottom = std::min(a.y, b.y);
    return {left, bottom, std::max(a.right(), b.right()) - left, std::max(a.top(), b.top()) - bottom};
}

// Counterclockwise.
std::vector<Vec2> cornersOf(const Rect& rect) {
    return {{rect.x, rect.y}, {rect.right(), rect.y}, {rect.right(), rect.top()}, {rect.x, rect.top()}};
}

Rect boundsOf(const Vertices& vertices) {
    Vec2 low = vertices.front().position;
    Vec2 high = low;
    for (const auto& [position, texture, color] : vertices) {
        low = {std::min(low.x, position.x), std::min(low.y, position.y)};
        high = {std::max(high.x, position.x), std::max(high.y, position.y)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

Color multipliedByAlpha(Color color, float cover) {
    const float alpha = static_cast<float>(color.a) * cover;
    const auto times = [&](std::uint8_t channel) {
        return static_cast<std::uint8_t>(static_cast<float>(channel) * alpha / 255 + 0.5f);
    };
    return {times(color.r), times(color.g), times(color.b), static_cast<std::uint8_t>(alpha + 0.5f)};
}

float cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }

// How many pixels of the frame one pixel of the texture takes; the first triangle speaks for all.
float scaleOf(const Vertices& v) {
    const float texels = std::abs(cross(v[1].texture - v[0].texture, v[2].texture - v[0].texture));
    const float pixels = std::abs(cross(v[1].position - v[0].position, v[2].position - v[0].position));
    return texels > 0 ? std::sqrt(pixels / texels) : 1;
}

int halvingsFor(float scale) {
    // Already a little above one half the smaller copy looks better than skipped pixels.
    return scale > 0 ? std::clamp(static_cast<int>(std::floor(0.3f - std::log2(scale))), 0, 6) : 0;
}

// The way to the place where the texture's pixels fall on pixels of the frame, so that letters and pictures in
// their own size stay crisp. None when they are scaled or turned.
std::optional<Vec2> wayToPixels(std::span<const PixelVertex, 3> v) {
    const Vec2 p1 = v[1].position - v[0].position, p2 = v[2].position - v[0].position;
    const Vec2 t1 = v[1].texture - v[0].texture, t2 = v[2].texture - v[0].texture;
    const auto signOf = [](Vec2 pixels, Vec2 texels) {
        for (const float sign : {1.0f, -1.0f}) {
            const Vec2 rest = pixels - texels * sign;
            if (std::abs(rest.x) < 0.02f && std::abs(rest.y) < 0.02f) return sign;
        }
        return 0.0f;
    };
    const float x = signOf({p1.x, p2.x}, {t1.x, t2.x});
    const float y = signOf({p1.y, p2.y}, {t1.y, t2.y});
    if (x == 0 || y == 0) return {};
    const Vec2 origin{v[0].position.x - x * v[0].texture.x, v[0].position.y - y * v[0].texture.y};
    return Vec2{std::round(origin.x) - origin.x, std::round(origin.y) - origin.y};
}

// Whether that way is the same for all triangles: a nine-slice has corners in their own size, and the rest stretched.
bool goTogether(const Vertices& vertices, Vec2 way) {
    for (std::size_t i = 0; i + 2 < vertices.size(); i += 3) {
        const auto other = wayToPixels(std::span(vertices).subspan(i).first<3>());
        if (!other || std::abs(other->x - way.x) > 0.02f || std::abs(other->y - way.y) > 0.02f) return false;
    }
    return true;
}

PixelVertex between(const PixelVertex& a, const PixelVertex& b, float way) {
    return {a.position + (b.position - a.position) * way, a.texture + (b.texture - a.texture) * way,
            mix(a.color, b.color, way)};
}

Vec2 positionOf(Vec2 point) { return point; }
Vec2 positionOf(const PixelVertex& vertex) { return vertex.position; }
Vec2 between(Vec2 a, Vec2 b, float way) { return a + (b - a) * way; }

// What of a polygon lies to the left of the line.
template <typename Point>
void cut(std::vector<Point>& polygon, Vec2 from, Vec2 to) {
    std::vector<Point> left;
    for (std::size_t i = 0; i < polygon.size(); ++i) {
        const Point& here = polygon[i];
        const Point& next = polygon[(i + 1) % polygon.size()];
        const float side = cross(to - from, positionOf(here) - from);
        const float nextSide = cross(to - from, positionOf(next) - from);
        if (side >= 0) left.push_back(here);
        if ((side < 0) != (nextSide < 0)) left.push_back(between(here, next, side / (side - nextSide)));
    }
    polygon = std::move(left);
}

template <typename Point>
void cut(std::vector<Point>& polygon, const std::vector<Vec2>& window) {
    for (std::size_t i = 0; i < window.size() && !polygon.empty(); ++i) {
        cut(polygon, window[i], window[(i + 1) % window.size()]);
    }
}

bool isInside(const Rect& area, const std::vector<Vec2>& window) {
    const auto corners = cornersOf(area);
    for (std::size_t i = 0; i < window.size(); ++i) {
        const Vec2 from = window[i];
        const Vec2 way = window[(i + 1) % window.size()] - from;
        const auto isOutside = [&](Vec2 corner) { return cross(way, corner - from) < 0; };
        if (std::any_of(corners.begin(), corners.end(), isOutside)) return false;
    }
    return true;
}

void cutTriangles(Vertices& vertices, const std::vector<Vec2>& window) {
    Vertices kept;
    Vertices piece;
    for (std::size_t i = 0; i + 2 < vertices.size(); i += 3) {
        piece.assign(vertices.begin() + i, vertices.begin() + i + 3);
        cut(piece, window);
        for (std::size_t corner = 2; corner < piece.size(); ++corner) {
            kept.insert(kept.end(), {piece[0], piece[corner - 1], piece[corner]});
        }
    }
    vertices = std::move(kept);
}

void add(std::vector<Batch>& batches, const BatchKind& kind, const Vertices& vertices, bool isExact) {
    const Rect area = boundsOf(vertices);
    auto batch = batches.rbegin();
    while (batch != batches.rend() && batch->kind != kind) {
        batch = batch->isUnder(area) ? batches.rend() : batch + 1;
    }
    if (batch == batches.rend()) {
        batches.push_back({.kind = kind, .vertices = {}, .bounds = area, .areas = {}});
        batch = batches.rbegin();
    }
    batch->vertices.insert(batch->vertices.end(), vertices.begin(), vertices.end());
    batch->isExact = batch->isExact && isExact;
    batch->isTinted = batch->isTinted || std::any_of(vertices.begin(), vertices.end(), [](const PixelVertex& vertex) {
                          return vertex.color != colors::white;
                      });
    batch->bounds = around(batch->bounds, area);
    batch->areas.push_back(area);
}

}  // namespace

bool Batch::isUnder(const Rect& area) const {
    return overlap(bounds, area) &&
           std::any_of(areas.begin(), areas.end(), [&](const Rect& own) { return overlap(own, area); });
}

void Batcher::begin(const Drawn& drawn) {
    window_ = &windowOf(drawn.clip);
    Canvas::begin(drawn);
    toPixels_ = toPixels();
}

void Batcher::triangles(const Texture* texture, std::span<const Vertex> vertices) {
    if (vertices.size() < 3 || window_->box.empty()) return;
    Vertices pixels;
    pixels.reserve(vertices.size());
    for (const auto& [position, onTexture, color, cover] : vertices) {
        const Color shown = drawing_ == Drawing::StencilShape ? colors::white : color;
        pixels.push_back({toPixels_(position), onTexture, multipliedByAlpha(shown, cover)});
    }
    BatchKind kind{.texture = drawing_ == Drawing::StencilShape ? nullptr : texture, .mask = window_->mask};
    if (drawing_ == Drawing::StencilPicture) kind.alphaThreshold = alphaThreshold_;
    bool isExact = true;
    if (texture) {
        const auto way = wayToPixels(std::span(pixels).first<3>());
        isExact = way && goTogether(pixels, *way);
        for (PixelVertex& vertex : pixels) vertex.position += way.value_or(Vec2{});
        if (kind.texture && !texture->isWrittenInto()) kind.halvings = halvingsFor(scaleOf(pixels));
    }
    const Rect area = boundsOf(pixels);
    if (!overlap(area, frame_)) return;
    if (!isInside(area, window_->box)) cutTriangles(pixels, window_->box);
    if (!pixels.empty()) add(*target_, kind, pixels, isExact);
}

const Batcher::Window& Batcher::windowOf(const Clip* clip) {
    const auto known = windows_.find(clip);
    if (known != windows_.end()) return known->second;
    if (clip) return windows_[clip] = makeWindow(*clip);
    return windows_[nullptr] = {cornersOf(frame_), {}};
}

Batcher::Window Batcher::makeWindow(const Clip& clip) {
    Window window = windowOf(clip.outer);
    if (window.box.empty()) return window;
    if (clip.shape.stencil) return throughStencil(clip, std::move(window));
    const Transform transform = Transform{pixelsPerPoint_, 0, 0, pixelsPerPoint_, 0, 0} * clip.toWorld;
    std::vector<Vec2> corners = cornersOf(clip.box);
    for (Vec2& corner : corners) corner = transform(corner);
    const float turning = cross(corners[1] - corners[0], corners[2] - corners[0]);
    if (turning < 0) std::reverse(corners.begin(), corners.end());
    if (turning == 0) {
        window.box.clear();
    } else {
        cut(window.box, corners);
    }
    return window;
}

Batcher::Window Batcher::throughStencil(const Clip& clip, Window window) {
    const std::vector<Batch> batches = batchesOf(clip, window);
    if (batches.empty()) return {};
    Rect area = batches.front().bounds;
    for (const Batch& batch : batches) area = around(area, batch.bounds);
    const std::size_t mask = maskFor(area, window.mask ? masks_[*window.mask].depth + 1 : 0);
    for (const Batch& batch : batches) add(masks_[mask].batches, batch.kind, batch.vertices, batch.isExact);
    // Outside lie others in the same mask.
    cut(window.box, cornersOf(area));
    window.mask = mask;
    return window;
}

std::vector<Batch> Batcher::batchesOf(const Clip& clip, const Window& outer) {
    const Node& stencil = *clip.shape.stencil;
    std::vector<Batch> batches;
    window_ = &outer;
    target_ = &batches;
    alphaThreshold_ = clip.shape.alphaThreshold;
    drawing_ = alphaThreshold_ >= 1 ? Drawing::StencilShape : Drawing::StencilPicture;
    const Color tint = stencil.color().withAlpha(static_cast<std::uint8_t>(stencil.opacity()));
    Canvas::begin({&stencil, clip.toWorld * stencil.toParent(), tint, clip.outer});
    toPixels_ = toPixels();
    stencil.draw(*this);
    target_ = &batches_;
    drawing_ = Drawing::Picture;
    return batches;
}

std::size_t Batcher::maskFor(const Rect& area, int depth) {
    auto mask = std::find_if(masks_.begin(), masks_.end(), [&](const Mask& known) {
        return known.depth == depth && std::none_of(known.taken.begin(), known.taken.end(),
                                                    [&](const Rect& taken) { return overlap(taken, area); });
    });
    if (mask == masks_.end()) mask = masks_.insert(masks_.end(), Mask{depth, {}, {}});
    mask->taken.push_back(area);
    return mask - masks_.begin();
}

}  // namespace engine
