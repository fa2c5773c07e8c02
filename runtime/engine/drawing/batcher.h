#pragma once

#include <optional>
#include <unordered_map>
#include <vector>

#include "engine/drawing/batches.h"
#include "engine/drawing/drawing.h"

// Turns a tree of nodes into batches, frame after frame. It keeps all its room, and the triangles of nodes that name
// their look (Node::look): a frame in which nothing changed allocates nothing.
//
// Clipping. Boxes cut the triangles here, so they cost no draw call. A stencil is drawn into a mask: a picture as
// large as the frame that holds, in the place where it counts, how much is to be seen. So its edges are smooth,
// which a stencil buffer's could never be. Stencils that do not touch share a mask; those inside others lie in
// masks that are themselves drawn through the outer ones.
namespace engine {

class Batcher : private Canvas {
public:
    void gather(const Node& root, Size frame, float pixelsPerPoint);

    const Batches& batches() const { return batches_; }

    struct Mask {
        int depth = 0;  // those of a lower depth have to be drawn first
        std::vector<Rect> taken;
        Batches batches;
    };
    const Reused<Mask>& masks() const { return masks_; }

private:
    // What a clip comes to.
    struct Window {
        // A convex polygon of pixels, counterclockwise; empty = nothing is seen.
        std::vector<Vec2> box;
        std::optional<std::size_t> mask;
    };
    // What a node has drawn, one piece for each call of `triangles`, before any window.
    using Pieces = Reused<Batch>;
    // All that those depend on.
    struct Appearance {
        std::uint64_t look = 0;
        Transform toPixels;
        Color tint;
        bool isShapeOnly = false;
        friend bool operator==(const Appearance&, const Appearance&) = default;
    };
    struct Kept {
        Appearance appearance;
        Pieces pieces;
        bool isInUse = false;
    };

    void triangles(const Texture* texture, std::span<const Vertex> vertices) override;
    float pixelsPerPoint() const override { return pixelsPerPoint_; }

    Pieces& piecesOf(const Drawn& drawn);
    void place(Pieces& pieces, const Window& window, std::optional<float> alphaThreshold, Batches& target);
    const Window& windowOf(const Clip* clip) const { return windows_[clip ? clip->index + 1 : 0]; }
    void addWindow(const Clip& clip);
    void narrowToBox(Window& window, const Clip& clip);
    void narrowToStencil(Window& window, const Clip& clip);
    std::size_t maskFor(const Rect& area, int depth);

    Rect frame_;
    float pixelsPerPoint_ = 1;
    DrawingOrder order_;
    Reused<Window> windows_;  // the whole frame, then one for each clip
    Batches batches_;
    Reused<Mask> masks_;
    Cutter cutter_;

    std::unordered_map<const Node*, Kept> kept_;
    Pieces passing_;             // of a node without a look
    Pieces* drawing_ = nullptr;  // where `triangles` puts its piece
};

}  // namespace engine
