#pragma once

#include <array>
#include <span>
#include <vector>

#include "engine/core/color.h"
#include "engine/core/geometry.h"
#include "engine/drawing/outline.h"

// The interface between the nodes and the renderer. Node::draw draws on a canvas:
// - drawing_order.h determines the drawing order, and the transform, tint and clip of every visible node. A node draws
//   itself in its own coordinate space. Its content box extends from (0, 0) to its content size.
// - A canvas only collects triangles. They are sent to OpenGL after all nodes have been drawn. A node may therefore
//   still change a texture while it draws (Texture::write). Labels do so, because they draw new letters into shared
//   textures.
// - Nodes use textures, never OpenGL. The renderer creates the OpenGL textures.
namespace engine {

class Node;
class Texture;

// The shape that clips the children of a node.
struct ClipShape {
    // The children are visible only inside the shape of this node. It is positioned like one of the children, but does
    // not belong to the node tree. If null, the children are clipped to the content box of their parent.
    const Node* stencil = nullptr;
    // If 1 or more, the children are visible in the whole shape of the stencil. If below 1, they are visible only where
    // the stencil has a higher alpha.
    float alphaThreshold = 1;
};

struct Clip {
    const Clip* outer = nullptr;  // the clip around this clip; both apply to the children
    ClipShape shape;
    Rect contentBox;        // of the clipping node
    Transform toWorld;      // from the coordinate space of the clipping node
    std::size_t index = 0;  // in DrawingOrder::clips
};

// A node in the drawing order, or a stencil, with everything that the renderer needs to draw it.
struct DrawItem {
    const Node* node = nullptr;
    Transform toWorld;
    // The node's colour. The alpha is the node's opacity multiplied by the opacity that its parent passes on.
    Color tint;
    const Clip* clip = nullptr;  // null if the node is not clipped
    bool isShapeOnly = false;    // true for a stencil whose colours and picture are ignored
};

struct Vertex {
    Vec2 position;  // in the coordinate space of the node
    Vec2 texture;   // in points of the texture, from its top left corner
    Color color;
    float cover = 1;  // coverage from 0 to 1; smooth edges fade to 0
};

// Returns two triangles that fill `target` with the part `source` of a texture. `source` is in points, from the top
// left of the texture.
std::array<Vertex, 6> makeQuad(const Rect& target, const Rect& source, Color color);

class Canvas {
public:
    virtual ~Canvas() = default;

    // Draws triangles, with three vertices each. Without a texture, they have the colours of the vertices. The node's
    // colour and opacity are not applied automatically: multiply the vertex colours by tint().
    virtual void drawTriangles(const Texture* texture, std::span<const Vertex> vertices) = 0;

    // Returns an empty vector in which a node can collect vertices for drawTriangles(). The vector keeps its memory
    // from call to call. The other drawing functions use the same vector and may replace its content.
    std::vector<Vertex>& scratchVertices();

    // Draws the part `source` of the texture, in points from the top left of the texture.
    void drawPicture(const Texture& texture, const Rect& target, const Rect& source, Color color);
    void fillRect(const Rect& target, Color color);

    // Draws a closed polygon with smooth edges. A straight line from the first point to any point inside must not leave
    // the polygon. The border lies inside the outline.
    void drawPolygon(std::span<const Vec2> outline, Color fill, float borderWidth = 0, Color border = {});
    // Like `drawPicture`, but draws only the part inside the outline.
    void drawPicturePart(const Texture& texture, const Rect& target, const Rect& source, Color color,
                         std::span<const Vec2> outline);

    Color tint() const { return currentItem_.tint; }
    const Transform& toWorld() const { return currentItem_.toWorld; }
    // Returns true if the node or an ancestor is rotated. The edges may then cross the pixels diagonally, so they must
    // be smoothed.
    bool isRotated() const { return currentItem_.toWorld.b != 0 || currentItem_.toWorld.c != 0; }
    // Returns the size of a frame pixel in the coordinate space of the node.
    Size pixelSize() const;
    // Returns the number of pixels per point of the design resolution. The scale of the nodes is not included.
    virtual float pixelsPerPoint() const { return 1; }

protected:
    void beginItem(const DrawItem& item) { currentItem_ = item; }
    const DrawItem& currentItem() const { return currentItem_; }
    // Converts from the coordinate space of the node to pixels of the frame, measured from its bottom left.
    Transform toPixels() const;

private:
    DrawItem currentItem_;
    Outline outline_;
    std::vector<Vertex> vertices_;
};

}  // namespace engine
