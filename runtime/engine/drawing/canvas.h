#pragma once

#include <array>
#include <span>
#include <vector>

#include "engine/core/color.h"
#include "engine/core/geometry.h"
#include "engine/drawing/outline.h"

// What Node::draw draws on. The seam between nodes and the renderer:
//  - drawing.h walks the tree and finds the order of drawing, and each visible node's place, tint and clip;
//    then the node draws itself in its own space, (0, 0) to its content size.
//  - A canvas only gathers what it is given, joins what shares a texture and a clip, and does its GL work
//    after the walk. So a node may still write into a texture (Texture::write) while it draws;
//    labels do, and share one texture for all their letters.
//  - Nodes know textures, never GL. GL names are the renderer's, made at a texture's first use.
namespace engine {

class Node;
class Texture;

// What a node's children are clipped by.
struct ClipShape {
    // A drawn node that lies in the clipping node's space without being its child. Null = the content box.
    const Node* stencil = nullptr;
    // 1 or more: the stencil's whole shape. Below: only where it is more opaque than this.
    float alphaThreshold = 1;
};

struct Clip {
    const Clip* outer = nullptr;  // what is seen lies in both
    ClipShape shape;
    Rect box;               // the clipping node's content box
    Transform toWorld;      // from the clipping node's space
    std::size_t index = 0;  // among the clips of its frame
};

// One node at its place in the order of drawing.
struct Drawn {
    const Node* node = nullptr;
    Transform toWorld;
    // The node's colour; alpha is its opacity with what its ancestors pass on.
    Color tint;
    const Clip* clip = nullptr;  // null = not clipped
    bool isShapeOnly = false;    // a stencil of which neither colours nor picture count
};

struct Vertex {
    Vec2 position;  // in the node's space
    Vec2 texture;   // in points of the texture, from its top left corner
    Color color;
    float cover = 1;  // 0 on the outer side of a smooth edge
};

// Two triangles that show `source`, in points of the texture from its top left.
std::array<Vertex, 6> quad(const Rect& target, const Rect& source, Color color);

class Canvas {
public:
    virtual ~Canvas() = default;

    // Three vertices each. No texture = plain colour. Colours are final: multiply by tint() what the node's
    // colour and opacity shall touch.
    virtual void triangles(const Texture* texture, std::span<const Vertex> vertices) = 0;

    // An empty list to gather vertices in, which keeps its room. Good until the next thing is drawn.
    std::vector<Vertex>& freshVertices();

    // `source` is the part of the texture to show, in its points from the top left.
    void picture(const Texture& texture, const Rect& target, const Rect& source, Color color);
    void fill(const Rect& target, Color color);

    // With smooth edges. An outline is closed, and its first point sees all of its inside.
    // The border lies inside it.
    void polygon(std::span<const Vec2> outline, Color fill, float borderWidth = 0, Color border = {});
    // The same as `picture`, but only what lies within the outline is shown.
    void picturePart(const Texture& texture, const Rect& target, const Rect& source, Color color,
                     std::span<const Vec2> outline);

    Color tint() const { return drawn_.tint; }
    const Transform& toWorld() const { return drawn_.toWorld; }
    // Turned nodes need smooth edges of their own; upright ones lie along the pixels.
    bool isTurned() const { return drawn_.toWorld.b != 0 || drawn_.toWorld.c != 0; }
    // Of one pixel of the frame, in the node's space.
    Size pixelSize() const;
    // How many pixels one point of the design resolution has, before the node's own scale.
    virtual float pixelsPerPoint() const { return 1; }

protected:
    void begin(const Drawn& drawn) { drawn_ = drawn; }
    const Drawn& drawn() const { return drawn_; }
    // From the node's space to the pixels of the frame, counted from its bottom left.
    Transform toPixels() const;

private:
    Drawn drawn_;
    Outline outline_;
    std::vector<Vertex> vertices_;
};

}  // namespace engine
