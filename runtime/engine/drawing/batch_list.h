#pragma once

#include <optional>
#include <span>
#include <vector>

#include "engine/drawing/pixel_geometry.h"
#include "engine/drawing/recycling_list.h"

// Collects the triangles of a frame or of a mask in batches. Each batch needs one draw call. New triangles are added to
// an earlier batch of the same kind, unless they must be drawn over triangles of a later batch.
namespace engine {

class Texture;

struct RenderState {
    const Texture* texture = nullptr;
    // The texture is drawn at this mip level: 0 is the full size, and every further level is half as large.
    int mipLevel = 0;
    // The index in BatchBuilder::masks, if the batch is clipped by a mask.
    std::optional<std::size_t> maskIndex;
    // Set while drawing a stencil whose shape depends on its alpha.
    std::optional<float> alphaThreshold;

    friend bool operator==(const RenderState&, const RenderState&) = default;
};

// Triangles that are drawn with one draw call.
struct Batch {
    RenderState renderState;
    std::vector<PixelVertex> vertices;
    Rect bounds;
    // True if each pixel of the mip level covers exactly one pixel of the frame. No smoothing is needed then.
    bool isPixelAligned = true;
    // False if the texture is drawn in its own colours.
    bool isTinted = false;
};

class BatchList {
public:
    // `vertices` are the vertices of `source`, or the part of them that is left after clipping.
    void add(const Batch& source, std::span<const PixelVertex> vertices, const Rect& area);
    void clear();

    auto begin() const { return batches_.begin(); }
    auto end() const { return batches_.end(); }

private:
    std::size_t findOrAddBatch(const RenderState& renderState, const Rect& area);

    RecyclingList<Batch> batches_;
    // For each batch, the areas that were passed to add().
    RecyclingList<std::vector<Rect>> triangleAreas_;
};

}  // namespace engine
