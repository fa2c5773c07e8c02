#pragma once

#include <optional>
#include <unordered_map>
#include <vector>

#include "engine/drawing/batch_list.h"
#include "engine/drawing/drawing_order.h"

// Converts a node tree into batches of triangles, once per frame. The memory is reused in the next frame, and so are
// the triangles of nodes with a drawingRevision (see Node). A frame in which nothing has changed allocates no memory.
//
// Clip boxes cut the triangles before they are sent to OpenGL, so they cost no draw call. A stencil is drawn into a
// mask, a picture in frame size whose alpha tells how visible each pixel is. This gives smooth edges, unlike the
// stencil buffer of OpenGL. Stencils share a mask if they do not overlap and have the same nesting depth. A stencil
// inside another stencil is clipped by the mask of the outer one.
namespace engine {

class BatchBuilder : private Canvas {
public:
    void buildBatches(const Node& root, Size frameSize, float pixelsPerPoint);

    const BatchList& batches() const { return batches_; }

    struct Mask {
        int nestingDepth = 0;  // masks with a lower depth are drawn first
        std::vector<Rect> usedAreas;
        BatchList batches;
    };
    const RecyclingList<Mask>& masks() const { return masks_; }

private:
    // The visible part of the frame inside a clip and all clips around it.
    struct ClipRegion {
        // A convex polygon in pixels, counterclockwise. Empty if nothing is visible.
        std::vector<Vec2> polygon;
        std::optional<std::size_t> maskIndex;
    };
    // The triangles that a node has drawn, before clipping. Each mesh comes from one call of `drawTriangles`.
    using Meshes = RecyclingList<Batch>;
    // Cached meshes are used again only if these values are still the same.
    struct MeshCacheKey {
        std::uint64_t drawingRevision = 0;
        Transform toPixels;
        Color tint;
        bool isShapeOnly = false;
        friend bool operator==(const MeshCacheKey&, const MeshCacheKey&) = default;
    };
    struct CachedMeshes {
        MeshCacheKey cacheKey;
        Meshes meshes;
        bool isUsedInFrame = false;
    };

    void drawTriangles(const Texture* texture, std::span<const Vertex> vertices) override;
    float pixelsPerPoint() const override { return pixelsPerPoint_; }

    Meshes& meshesOf(const DrawItem& item);
    void addToBatches(Meshes& meshes, const ClipRegion& region, std::optional<float> alphaThreshold, BatchList& target);
    const ClipRegion& clipRegionOf(const Clip* clip) const { return clipRegions_[clip ? clip->index + 1 : 0]; }
    void addClipRegion(const Clip& clip);
    void clipToBox(ClipRegion& region, const Clip& clip);
    void clipToStencil(ClipRegion& region, const Clip& clip);
    std::size_t findOrAddMask(const Rect& area, int nestingDepth);

    Rect frameArea_;
    float pixelsPerPoint_ = 1;
    DrawingOrder drawingOrder_;
    RecyclingList<ClipRegion> clipRegions_;  // the whole frame, followed by one region for each clip
    BatchList batches_;
    RecyclingList<Mask> masks_;
    PolygonClipper clipper_;

    std::unordered_map<const Node*, CachedMeshes> cachedMeshes_;
    Meshes uncachedMeshes_;            // the triangles of a node without a drawingRevision
    Meshes* currentMeshes_ = nullptr;  // where `drawTriangles` adds its mesh
};

}  // namespace engine
