/*
 * Builds the batches of a frame in two passes over the drawing order: first a visible region for
 * each clip, then the meshes of each item, cut to its region. `meshesOf` either reuses cached
 * meshes or lets the node draw, which calls back into `drawTriangles` and fills `currentMeshes_`.
 * Stencils take the same path, but their triangles go to the batches of a mask instead of the
 * frame.
 */
#include "engine/drawing/batch_builder.h"

#include <algorithm>
#include <cmath>

#include "engine/drawing/mip_levels.h"
#include "engine/scene/node.h"
#include "engine/text/glyph_atlas.h"

namespace engine {
namespace {

// Scales the colour channels by alpha and cover. Red 255 with alpha 128 and cover 0.5 gives an
// alpha of 64 and a red of 64.
Color premultiply(Color color, float cover) {
    if (color.a == 255 && cover == 1) return color;
    const float alpha = static_cast<float>(color.a) * cover;
    const auto times = [&](std::uint8_t channel) {
        return static_cast<std::uint8_t>(static_cast<float>(channel) * alpha / 255 + 0.5f);
    };
    return {times(color.r), times(color.g), times(color.b), static_cast<std::uint8_t>(alpha + 0.5f)};
}

// Chooses the mip level that fits the drawn size of the texture. A modified texture is always drawn from its full size.
// Also moves the mesh to whole pixels if this makes the texture crisp.
void fitTexture(Batch& mesh, const Texture& texture, float pixelsPerPoint) {
    if (!texture.isModified()) {
        mesh.renderState.mipLevel =
            std::max(mipLevelFor(pixelsPerTexturePoint(mesh.vertices) / texture.pixelsPerPoint()),
                     minMipLevel(texture, pixelsPerPoint));
    }
    const int divisor = 1 << mesh.renderState.mipLevel;
    // Level 2 divides by 4: a texture of 100 by 50 pixels fails because 50 leaves a remainder, so
    // its mesh is not moved.
    const bool dividesEvenly = texture.pixelWidth() % divisor == 0 && texture.pixelHeight() % divisor == 0;
    mesh.isPixelAligned =
        dividesEvenly && snapToPixels(mesh.vertices, texture.pixelsPerPoint() / static_cast<float>(divisor));
}

}  // namespace

void BatchBuilder::buildBatches(const Node& root, Size frameSize, float pixelsPerPoint) {
    frameArea_ = Rect({}, frameSize);
    pixelsPerPoint_ = pixelsPerPoint;
    glyphAtlas().beginFrame();
    batches_.clear();
    masks_.clear();
    clipRegions_.clear();
    drawingOrder_.build(root);

    // Region 0 is the whole frame, and the clip with index i has region i + 1. So the clips must
    // come in index order, and an outer clip before those inside it.
    ClipRegion& wholeFrame = clipRegions_.append();
    const auto corners = cornersOf(frameArea_);
    wholeFrame.polygon.assign(corners.begin(), corners.end());
    for (const Clip& clip : drawingOrder_.clips()) addClipRegion(clip);

    for (const DrawItem& item : drawingOrder_.items()) {
        const ClipRegion& region = clipRegionOf(item.clip);
        if (!region.polygon.empty()) addToBatches(meshesOf(item), region, {}, batches_);
    }
    // Nodes not drawn in this frame lose their meshes, including those whose region was empty.
    std::erase_if(cachedMeshes_, [](const auto& entry) { return !entry.second.isUsedInFrame; });
    for (auto& [node, kept] : cachedMeshes_) kept.isUsedInFrame = false;
}

// Without a revision the result lies in the shared `uncachedMeshes_` and is valid only until the
// next such call.
BatchBuilder::Meshes& BatchBuilder::meshesOf(const DrawItem& item) {
    beginItem(item);
    currentMeshes_ = &uncachedMeshes_;
    if (const std::uint64_t revision = item.node->drawingRevision()) {
        const MeshCacheKey cacheKey{revision, toPixels(), item.tint, item.isShapeOnly};
        CachedMeshes& kept = cachedMeshes_[item.node];
        kept.isUsedInFrame = true;
        currentMeshes_ = &kept.meshes;
        // Stores the new key while comparing the old one. A new entry has revision 0, which cannot
        // match here, so it is always drawn.
        if (std::exchange(kept.cacheKey, cacheKey) == cacheKey) return kept.meshes;
    }
    currentMeshes_->clear();
    item.node->draw(*this);
    return *currentMeshes_;
}

void BatchBuilder::drawTriangles(const Texture* texture, std::span<const Vertex> vertices) {
    if (vertices.size() < 3) return;
    const bool isShapeOnly = currentItem().isShapeOnly;
    const Transform transform = toPixels();
    Batch& mesh = currentMeshes_->append();
    mesh.renderState = {.texture = isShapeOnly ? nullptr : texture};
    // An appended mesh may still hold values from earlier use, so its fields are set anew.
    mesh.isPixelAligned = true;
    mesh.isTinted = false;
    mesh.vertices.resize(vertices.size());
    std::ranges::transform(vertices, mesh.vertices.begin(), [&](const Vertex& vertex) {
        const Color color = premultiply(isShapeOnly ? colors::white : vertex.color, vertex.cover);
        mesh.isTinted = mesh.isTinted || color != colors::white;
        return PixelVertex{transform(vertex.position), vertex.texture, color};
    });
    // A shape without its texture is still fitted, so that it moves to whole pixels as the
    // textured mesh would. Its mip level is then reset, since it samples nothing.
    if (texture) fitTexture(mesh, *texture, pixelsPerPoint_);
    if (isShapeOnly) mesh.renderState.mipLevel = 0;
    // Measured last, because fitting may have moved the vertices.
    mesh.bounds = boundsOf(mesh.vertices);
}

void BatchBuilder::addToBatches(Meshes& meshes, const ClipRegion& region, std::optional<float> alphaThreshold,
                                BatchList& target) {
    for (std::size_t i = 0; i < meshes.size(); ++i) {
        Batch& mesh = meshes[i];
        if (!overlap(mesh.bounds, frameArea_)) continue;
        // The mask and threshold are set at this point and not while drawing, because cached
        // meshes can be reused under a different clip.
        mesh.renderState.maskIndex = region.maskIndex;
        mesh.renderState.alphaThreshold = alphaThreshold;
        // Only meshes that cross the edge of the region pay for the clipping of their triangles.
        if (isInside(mesh.bounds, region.polygon)) {
            target.add(mesh, mesh.vertices, mesh.bounds);
        } else if (const auto rest = clipper_.clipTriangles(mesh.vertices, region.polygon); !rest.empty()) {
            target.add(mesh, rest, boundsOf(rest));
        }
    }
}

void BatchBuilder::addClipRegion(const Clip& clip) {
    // Starts as a copy of the outer region, so its polygon and mask carry over and can only be
    // narrowed further.
    ClipRegion& region = clipRegions_.append() = clipRegionOf(clip.outer);
    if (region.polygon.empty()) return;
    if (clip.shape.stencil) {
        clipToStencil(region, clip);
    } else {
        clipToBox(region, clip);
    }
}

void BatchBuilder::clipToBox(ClipRegion& region, const Clip& clip) {
    const Transform transform = Transform{pixelsPerPoint_, 0, 0, pixelsPerPoint_, 0, 0} * clip.toWorld;
    auto corners = cornersOf(clip.contentBox);
    for (Vec2& corner : corners) corner = transform(corner);
    // The sign tells the winding: (0,0), (4,0), (4,2) gives 8, and its mirror image (0,0), (-4,0),
    // (-4,2) gives -8 and is reversed to stay counterclockwise. Zero means that the box is
    // squashed to a line and shows nothing.
    const float orientation = crossProduct(corners[1] - corners[0], corners[2] - corners[0]);
    if (orientation == 0) return region.polygon.clear();
    if (orientation < 0) std::ranges::reverse(corners);
    clipper_.clip(region.polygon, corners);
}

void BatchBuilder::clipToStencil(ClipRegion& region, const Clip& clip) {
    const Node& stencil = *clip.shape.stencil;
    // At a threshold of 1 or more the stencil counts as a plain shape, drawn white without texture
    // or threshold.
    const bool isShapeOnly = clip.shape.alphaThreshold >= 1;
    const Color tint = stencil.color().withAlpha(static_cast<std::uint8_t>(stencil.opacity()));
    Meshes& meshes = meshesOf({&stencil, clip.toWorld * stencil.toParent(), tint, clip.outer, isShapeOnly});
    if (meshes.empty()) return region.polygon.clear();
    Rect area = meshes[0].bounds;
    for (const Batch& mesh : meshes) area = unionOf(area, mesh.bounds);

    // Limits the region to the area of this stencil, because the mask may contain other stencils beside it.
    clipper_.clip(region.polygon, cornersOf(area));
    if (region.polygon.empty() || area.width <= 0 || area.height <= 0) return region.polygon.clear();
    // A stencil inside a mask of depth 0 gets depth 1, so the mask it depends on is drawn earlier.
    const std::size_t mask = findOrAddMask(area, region.maskIndex ? masks_[*region.maskIndex].nestingDepth + 1 : 0);
    const auto threshold = isShapeOnly ? std::nullopt : std::optional(clip.shape.alphaThreshold);
    addToBatches(meshes, clipRegionOf(clip.outer), threshold, masks_[mask].batches);
    // Set last, because until here the index still names the outer mask, from which the depth is
    // taken.
    region.maskIndex = mask;
}

// Takes the first mask of this depth whose used areas leave `area` free, and reserves the area
// there.
std::size_t BatchBuilder::findOrAddMask(const Rect& area, int nestingDepth) {
    const auto hasRoom = [&](const Mask& mask) {
        return mask.nestingDepth == nestingDepth &&
               std::ranges::none_of(mask.usedAreas, [&](const Rect& taken) { return overlap(taken, area); });
    };
    const auto index = static_cast<std::size_t>(std::ranges::find_if(masks_, hasRoom) - masks_.begin());
    if (index == masks_.size()) {
        Mask& mask = masks_.append();
        mask.nestingDepth = nestingDepth;
        mask.usedAreas.clear();
        mask.batches.clear();
    }
    masks_[index].usedAreas.push_back(area);
    return index;
}

}  // namespace engine
