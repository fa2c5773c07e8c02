/*
 * Merges triangles with equal render state into shared batches without changing what covers what.
 * `triangleAreas_` runs parallel to `batches_` and keeps the area of each addition for the overlap
 * test.
 */
#include "engine/drawing/batch_list.h"

#include <algorithm>

namespace engine {

void BatchList::add(const Batch& source, std::span<const PixelVertex> vertices, const Rect& area) {
    const std::size_t index = findOrAddBatch(source.renderState, area);
    Batch& batch = batches_[index];
    batch.vertices.insert(batch.vertices.end(), vertices.begin(), vertices.end());
    batch.bounds = unionOf(batch.bounds, area);
    batch.isPixelAligned = batch.isPixelAligned && source.isPixelAligned;
    batch.isTinted = batch.isTinted || source.isTinted;
    triangleAreas_[index].push_back(area);
}

std::size_t BatchList::findOrAddBatch(const RenderState& renderState, const Rect& area) {
    const auto isUnder = [&](const Rect& other) { return overlap(other, area); };
    // Searches from the newest batch back. Triangles may join an older batch only if no later one
    // lies under them; otherwise they would be drawn too early.
    for (std::size_t index = batches_.size(); index-- > 0;) {
        if (batches_[index].renderState == renderState) return index;
        // The bounds are a cheap first test; the single areas decide.
        if (isUnder(batches_[index].bounds) && std::ranges::any_of(triangleAreas_[index], isUnder)) break;
    }
    Batch& batch = batches_.append();
    batch.vertices.clear();
    // The emptied vector is moved back in to keep its memory.
    batch = {.renderState = renderState, .vertices = std::move(batch.vertices), .bounds = area};
    triangleAreas_.append().clear();
    return batches_.size() - 1;
}

void BatchList::clear() {
    batches_.clear();
    triangleAreas_.clear();
}

}  // namespace engine
