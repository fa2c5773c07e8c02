/*
 * Merges triangles into batches by searching backwards for one of the same kind, with areas_
 * running parallel to batches_.
 */
#include "engine/drawing/batches.h"

#include <algorithm>

namespace engine {

void Batches::add(const Batch& like, std::span<const PixelVertex> vertices, const Rect& area) {
    const std::size_t place = placeFor(like.kind, area);
    Batch& batch = batches_[place];
    batch.vertices.insert(batch.vertices.end(), vertices.begin(), vertices.end());
    batch.bounds = around(batch.bounds, area);
    batch.isExact = batch.isExact && like.isExact;
    batch.isTinted = batch.isTinted || like.isTinted;
    areas_[place].push_back(area);
}

std::size_t Batches::placeFor(const BatchKind& kind, const Rect& area) {
    const auto isUnder = [&](const Rect& other) { return overlap(other, area); };
    for (std::size_t place = batches_.size(); place-- > 0;) {
        // Tested before the overlap, because triangles appended to their own batch are still drawn
        // over its earlier ones.
        if (batches_[place].kind == kind) return place;
        // The bounds are a cheap first test; they may also cover gaps between the areas.
        if (isUnder(batches_[place].bounds) && std::ranges::any_of(areas_[place], isUnder)) break;
    }
    Batch& batch = batches_.take();
    batch.vertices.clear();
    // Resets all fields but keeps the memory of the vertices.
    batch = {.kind = kind, .vertices = std::move(batch.vertices), .bounds = area};
    areas_.take().clear();
    return batches_.size() - 1;
}

void Batches::clear() {
    batches_.clear();
    areas_.clear();
}

}  // namespace engine
