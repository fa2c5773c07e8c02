/*
 * Turns the drawing order of a node tree into batches and clips the triangles on the way. gather()
 * first computes a window for each clip, then draws the nodes: a node calls back into triangles(),
 * which adds pieces to the list behind drawing_, and place() cuts them to the window and hands
 * them to a batch list. Stencils take the same path, but their pieces end up in a mask. Pieces are
 * stored unclipped, so they can be reused when only the clip around a node has changed.
 */
#include "engine/drawing/batcher.h"

#include <algorithm>
#include <cmath>

#include "engine/drawing/texture_sizes.h"
#include "engine/scene/node.h"
#include "engine/text/glyph_atlas.h"

namespace engine {
namespace {

// Rounds to the nearest number. A channel of 200 with an alpha of 128 and a cover of 0.5 gives an
// alpha of 64 and a channel of 200 * 64 / 255 = 50.
Color multipliedByAlpha(Color color, float cover) {
    if (color.a == 255 && cover == 1) return color;
    const float alpha = static_cast<float>(color.a) * cover;
    const auto times = [&](std::uint8_t channel) {
        return static_cast<std::uint8_t>(static_cast<float>(channel) * alpha / 255 + 0.5f);
    };
    return {times(color.r), times(color.g), times(color.b), static_cast<std::uint8_t>(alpha + 0.5f)};
}

// Chooses the mip level that fits the drawn size of the texture. Also moves the mesh to whole pixels if this makes the
// texture crisp.
void fitTexture(Batch& piece, const Texture& texture, float pixelsPerPoint) {
    // A texture that is written into keeps its 0 halvings and is drawn at full size.
    if (!texture.isWrittenInto()) {
        piece.kind.halvings = std::max(halvingsFor(pixelsPerTexturePoint(piece.vertices) / texture.density()),
                                       leastHalvings(texture, pixelsPerPoint));
    }
    const int divisor = 1 << piece.kind.halvings;
    // A side of 100 pixels that is halved three times would be 12.5 pixels long, so the pixels
    // could not match. The mesh then stays where it is, because snapToPixels() is not called.
    const bool dividesEvenly = texture.pixelsAcross() % divisor == 0 && texture.pixelsDown() % divisor == 0;
    piece.isExact = dividesEvenly && snapToPixels(piece.vertices, texture.density() / static_cast<float>(divisor));
}

}  // namespace

void Batcher::gather(const Node& root, Size frame, float pixelsPerPoint) {
    frame_ = Rect({}, frame);
    pixelsPerPoint_ = pixelsPerPoint;
    glyphAtlas().beginFrame();
    batches_.clear();
    masks_.clear();
    windows_.clear();
    order_.lay(root);

    Window& whole = windows_.take();
    const auto corners = cornersOf(frame_);
    whole.box.assign(corners.begin(), corners.end());
    // An outer clip comes before its inner clips, so the window that addWindow() starts from is
    // already complete.
    for (const Clip& clip : order_.clips()) addWindow(clip);

    for (const Drawn& drawn : order_.nodes()) {
        const Window& window = windowOf(drawn.clip);
        if (!window.box.empty()) place(piecesOf(drawn), window, {}, batches_);
    }
    // Drops the pieces of nodes that were not drawn in this frame, whether they were removed,
    // hidden or clipped away entirely. The flags that are left are reset for the next frame.
    std::erase_if(kept_, [](const auto& entry) { return !entry.second.isInUse; });
    for (auto& [node, kept] : kept_) kept.isInUse = false;
}

Batcher::Pieces& Batcher::piecesOf(const Drawn& drawn) {
    begin(drawn);
    drawing_ = &passing_;
    // With a look of 0 nothing is reused: the node draws into passing_, whose content lasts only
    // until the next such node.
    if (const std::uint64_t look = drawn.node->look()) {
        const Appearance appearance{look, toPixels(), drawn.tint, drawn.isShapeOnly};
        Kept& kept = kept_[drawn.node];
        kept.isInUse = true;
        drawing_ = &kept.pieces;
        // Stores the new appearance and compares the old one with it. A fresh entry has a look of
        // 0, so it cannot match.
        if (std::exchange(kept.appearance, appearance) == appearance) return kept.pieces;
    }
    drawing_->clear();
    drawn.node->draw(*this);
    return *drawing_;
}

void Batcher::triangles(const Texture* texture, std::span<const Vertex> vertices) {
    if (vertices.size() < 3) return;
    const bool isShapeOnly = drawn().isShapeOnly;
    const Transform transform = toPixels();
    Batch& piece = drawing_->take();
    piece.kind = {.texture = isShapeOnly ? nullptr : texture};
    piece.isExact = true;
    piece.isTinted = false;
    piece.vertices.resize(vertices.size());
    std::ranges::transform(vertices, piece.vertices.begin(), [&](const Vertex& vertex) {
        const Color color = multipliedByAlpha(isShapeOnly ? colors::white : vertex.color, vertex.cover);
        piece.isTinted = piece.isTinted || color != colors::white;
        return PixelVertex{transform(vertex.position), vertex.texture, color};
    });
    if (texture) fitTexture(piece, *texture, pixelsPerPoint_);
    // Halvings mean nothing without a texture, but different values would keep shapes from sharing
    // a batch.
    if (isShapeOnly) piece.kind.halvings = 0;
    piece.bounds = boundsOf(piece.vertices);
}

void Batcher::place(Pieces& pieces, const Window& window, std::optional<float> alphaThreshold, Batches& target) {
    for (std::size_t i = 0; i < pieces.size(); ++i) {
        Batch& piece = pieces[i];
        if (!overlap(piece.bounds, frame_)) continue;
        // Set on each call, because kept pieces may have been placed under another mask in an
        // earlier frame.
        piece.kind.mask = window.mask;
        piece.kind.alphaThreshold = alphaThreshold;
        if (isInside(piece.bounds, window.box)) {
            target.add(piece, piece.vertices, piece.bounds);
        } else if (const auto rest = cutter_.cutTriangles(piece.vertices, window.box); !rest.empty()) {
            target.add(piece, rest, boundsOf(rest));
        }
    }
}

void Batcher::addWindow(const Clip& clip) {
    // Starts as a copy of the outer window and so inherits its mask. If the outer window is empty,
    // this one stays empty too.
    Window& window = windows_.take() = windowOf(clip.outer);
    if (window.box.empty()) return;
    if (clip.shape.stencil) {
        narrowToStencil(window, clip);
    } else {
        narrowToBox(window, clip);
    }
}

void Batcher::narrowToBox(Window& window, const Clip& clip) {
    const Transform transform = Transform{pixelsPerPoint_, 0, 0, pixelsPerPoint_, 0, 0} * clip.toWorld;
    auto corners = cornersOf(clip.box);
    for (Vec2& corner : corners) corner = transform(corner);
    // This is 0 if the box is flat, for example when scaled to no width, and negative if it is
    // mirrored. Reversing the corners then makes them counterclockwise again, as a window
    // requires.
    const float turning = cross(corners[1] - corners[0], corners[2] - corners[0]);
    if (turning == 0) return window.box.clear();
    if (turning < 0) std::ranges::reverse(corners);
    cutter_.cut(window.box, corners);
}

void Batcher::narrowToStencil(Window& window, const Clip& clip) {
    const Node& stencil = *clip.shape.stencil;
    const bool isShapeOnly = clip.shape.alphaThreshold >= 1;
    const Color tint = stencil.color().withAlpha(static_cast<std::uint8_t>(stencil.opacity()));
    Pieces& pieces = piecesOf({&stencil, clip.toWorld * stencil.toParent(), tint, clip.outer, isShapeOnly});
    if (pieces.empty()) return window.box.clear();
    Rect area = pieces[0].bounds;
    for (const Batch& piece : pieces) area = around(area, piece.bounds);

    // Limits the region to the area of this stencil, because the mask may contain other stencils beside it.
    cutter_.cut(window.box, cornersOf(area));
    if (window.box.empty() || area.width <= 0 || area.height <= 0) return window.box.clear();
    // At this point window.mask is still the mask of the outer clip, so the new depth is one more
    // than that. It must not be replaced before this line.
    const std::size_t mask = maskFor(area, window.mask ? masks_[*window.mask].depth + 1 : 0);
    const auto threshold = isShapeOnly ? std::nullopt : std::optional(clip.shape.alphaThreshold);
    // The stencil itself is clipped only by what lies around it, hence the outer window.
    place(pieces, windowOf(clip.outer), threshold, masks_[mask].batches);
    window.mask = mask;
}

// Takes the first mask of this depth with free space. Two stencils side by side share a mask; a
// third that overlaps one of them needs another.
std::size_t Batcher::maskFor(const Rect& area, int depth) {
    const auto hasRoom = [&](const Mask& mask) {
        return mask.depth == depth &&
               std::ranges::none_of(mask.taken, [&](const Rect& taken) { return overlap(taken, area); });
    };
    const auto index = static_cast<std::size_t>(std::ranges::find_if(masks_, hasRoom) - masks_.begin());
    if (index == masks_.size()) {
        Mask& mask = masks_.take();
        mask.depth = depth;
        mask.taken.clear();
        mask.batches.clear();
    }
    masks_[index].taken.push_back(area);
    return index;
}

}  // namespace engine
