#pragma once

#include <map>
#include <optional>
#include <vector>

#include "engine/drawing/canvas.h"

// Gathers what a frame shows into as few draw calls as the order of drawing allows: triangles may join an earlier
// batch of their kind when nothing that was drawn since lies under them.
//
// Clipping. Boxes cut the triangles here, so they cost no draw call. A stencil is drawn into a mask: a picture as
// large as the frame that holds, in the place where it counts, how much is to be seen. So its edges are smooth,
// which a stencil buffer's could never be. Stencils that do not touch share a mask; those inside others lie in
// masks that are themselves drawn through the outer ones.
namespace engine {

struct PixelVertex {
    Vec2 position;  // in pixels of the frame from its bottom left
    Vec2 texture;   // as in Vertex
    Color color;    // multiplied by its alpha
};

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

struct Batch {
    BatchKind kind;
    std::vector<PixelVertex> vertices;
    // Each texture pixel falls on one pixel of the frame, so there is nothing to smooth.
    bool isExact = true;
    // False = the texture's own colours.
    bool isTinted = false;

    bool isUnder(const Rect& area) const;
    Rect bounds;
    std::vector<Rect> areas;
};

class Batcher : public Canvas {
public:
    Batcher(Size frame, float pixelsPerPoint) : frame_({}, frame), pixelsPerPoint_(pixelsPerPoint) {}

    void begin(const Drawn& drawn) override;
    void triangles(const Texture* texture, std::span<const Vertex> vertices) override;
    float pixelsPerPoint() const override { return pixelsPerPoint_; }

    const std::vector<Batch>& batches() const { return batches_; }

    struct Mask {
        int depth;  // those of a lower depth have to be drawn first
        std::vector<Rect> taken;
        std::vector<Batch> batches;
    };
    const std::vector<Mask>& masks() const { return masks_; }

private:
    // What a clip comes to.
    struct Window {
        // A convex polygon of pixels, counterclockwise; empty = nothing is seen.
        std::vector<Vec2> box;
        std::optional<std::size_t> mask;
    };
    enum class Drawing { Picture, StencilShape, StencilPicture };

    const Window& windowOf(const Clip* clip);
    Window makeWindow(const Clip& clip);
    Window throughStencil(const Clip& clip, Window window);
    std::vector<Batch> batchesOf(const Clip& clip, const Window& outer);
    std::size_t maskFor(const Rect& area, int depth);

    Rect frame_;
    float pixelsPerPoint_;
    std::vector<Batch> batches_;
    std::vector<Mask> masks_;
    std::map<const Clip*, Window> windows_;

    // Of the node being drawn.
    Transform toPixels_;
    const Window* window_ = nullptr;
    Drawing drawing_ = Drawing::Picture;
    float alphaThreshold_ = 0;
    std::vector<Batch>* target_ = &batches_;
};

}  // namespace engine
