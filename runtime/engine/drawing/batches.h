#pragma once

#include <optional>
#include <span>
#include <vector>

#include "engine/drawing/pixel_geometry.h"
#include "engine/drawing/reused.h"

// What is drawn into one picture, in as few draw calls as the order of drawing allows: triangles join an earlier
// batch of their kind when nothing that was drawn since lies under them.
namespace engine {

class Texture;

struct BatchKind {
    const Texture* texture = nullptr;
    // How many times the picture's size is to be halved: it is drawn that small.
    int halvings = 0;
    // An index into Batcher::masks.
    std::optional<std::size_t> mask;
    // While a stencil is drawn by its picture's alpha.
    std::optional<float> alphaThreshold;

    friend bool operator==(const BatchKind&, const BatchKind&) = default;
};

// Triangles that take one draw call.
struct Batch {
    BatchKind kind;
    std::vector<PixelVertex> vertices;
    Rect bounds;
    // Each texture pixel falls on one pixel of the frame, so there is nothing to smooth.
    bool isExact = true;
    // False = the texture's own colours.
    bool isTinted = false;
};

class Batches {
public:
    // `vertices` are those of `like`, or what a window has left of them.
    void add(const Batch& like, std::span<const PixelVertex> vertices, const Rect& area);
    void clear();

    auto begin() const { return batches_.begin(); }
    auto end() const { return batches_.end(); }

private:
    std::size_t placeFor(const BatchKind& kind, const Rect& area);

    Reused<Batch> batches_;
    // For each batch, where its parts lie.
    Reused<std::vector<Rect>> areas_;
};

}  // namespace engine
