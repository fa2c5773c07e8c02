#pragma once

#include <optional>
#include <unordered_map>
#include <vector>

#include "engine/drawing/batches.h"
#include "engine/drawing/drawing.h"

// Converts a node tree into batches of triangles, once per frame. The memory is reused in the next frame, and so are
// the triangles of nodes with a drawingRevision (see Node). A frame in which nothing has changed allocates no memory.
//
// Clip boxes cut the triangles before they are sent to OpenGL, so they cost no draw call. A stencil is drawn into a
// mask, a picture in frame size whose alpha tells how visible each pixel is. This gives smooth edges, unlike the
// stencil buffer of OpenGL. Stencils that do not overlap share a mask. A stencil inside another stencil gets a mask of
// its own, which is clipped by the outer mask.
namespace engine {

class Batcher : private Canvas {
public:
    void gather(const Node& root, Size frame, float pixelsPerPoint);

    const Batches& batches() const { return batches_; }

    struct Mask {
        int depth = 0;  // masks with a lower depth are drawn first
        std::vector<Rect> taken;
        Batches batches;
    };
    const Reused<Mask>& masks() const { return masks_; }

private:
    // The visible part of the frame inside a clip and all clips around it.
    struct Window {
        // A convex polygon in pixels, counterclockwise. Empty if nothing is visible.
        std::vector<Vec2> box;
        std::optional<std::size_t> mask;
    };
    // The triangles that a node has drawn, before clipping. Each call of `drawTriangles` adds one mesh.
    using Pieces = Reused<Batch>;
    // Everything that the meshes of a node depend on.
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
    Reused<Window> windows_;  // the whole frame, followed by one region for each clip
    Batches batches_;
    Reused<Mask> masks_;
    Cutter cutter_;

    std::unordered_map<const Node*, Kept> kept_;
    Pieces passing_;             // the triangles of a node without a drawingRevision
    Pieces* drawing_ = nullptr;  // where `drawTriangles` adds its mesh
};

}  // namespace engine
