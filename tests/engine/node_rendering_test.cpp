/*
 * Draws one gallery of nodes at two stage widths and compares each result with a stored picture.
 * The constructor of the gallery loads the sprite sheet and then adds the nodes group by group, at
 * fixed positions in a design area of 640 by 600. Moving a node, or adding one between others,
 * therefore changes the expected pictures.
 */
#include <cmath>

#include "circle.h"
#include "drawing/drawn_stage.h"
#include "engine/device/files.h"
#include "engine/pictures/nine_slice.h"
#include "engine/pictures/polygon.h"
#include "engine/pictures/progress_node.h"
#include "engine/scene/clipping_node.h"
#include "engine/scene/color_layer.h"
#include "engine/text/bitmap_label.h"

namespace engine {
namespace {

// Draws all types of nodes except text, in sizes, rotations and overlaps that reveal drawing errors at the edges.
class Gallery : public GradientLayer {
public:
    Gallery() : GradientLayer({60, 30, 140}, {20, 140, 200}, {0.5f, 0.5f}) {
        addSpriteSheet("shapes.plist");
        addSlices();
        addSprites();
        addMasks();
        addProgress();
        addShapes();
    }

private:
    // Returns the node after adding it, so that callers can go on to set its scale, rotation or
    // children.
    template <typename T>
    Ref<T> put(Ref<T> node, float x, float y) {
        node->setPosition({x, y});
        addChild(node);
        return node;
    }

    void addSlices() {
        float x = 20;
        // The anchor is at the middle of the left edge, so x is where a panel starts: 20, 94, 229
        // and 446. The last panel is only 30 wide, less than its left and right insets of 20
        // together.
        for (const Size size : {Size{60, 60}, Size{121, 60}, Size{203, 91}, Size{30, 30}}) {
            auto panel = put(NineSlice::fromFrame("panel.png"), x, 550);
            panel->setInsets({20, 20, 20, 20});
            panel->setAnchor({0, 0.5f});
            panel->setContentSize(size);
            x += size.width + 14;
        }
        auto turned = put(NineSlice::fromFrame("button.png"), 560, 540);
        turned->setContentSize({110, 60});
        turned->setRotation(12);
    }

    void addSprites() {
        put(Sprite::fromFrame("coin.png"), 50, 440);
        put(Sprite::fromFrame("coin.png"), 110.5f, 440.5f)->setScale(0.5f);
        put(Sprite::fromFrame("coin.png"), 170, 440)->setScale(1.7f);
        put(Sprite::fromFrame("coin.png"), 240, 440)->setScale(0.25f);
        put(Sprite::fromFrame("star.png"), 290, 440)->setRotation(20);
        put(Sprite::fromFrame("star.png"), 350, 440)->setOpacity(120);
        // The negative y scale turns the picture upside down.
        put(Sprite::fromFrame("button.png"), 430, 440)->setScale(1, -1);
        auto photo = put(Sprite::fromFile("photo.jpg"), 560, 420);
        photo->setScale(0.25f);
        photo->setRotation(-8);
    }

    static Ref<ClippingNode> makeShieldMask() {
        auto clip = create<ClippingNode>(Sprite::fromFrame("shield.png"));
        clip->setAlphaThreshold(0);
        return clip;
    }

    void addMasks() {
        float x = 70;
        for (const float radius : {60.0f, 35.0f, 20.0f}) {
            auto photo = Sprite::fromFile("photo.jpg");
            // Makes 390 units of the photo as wide as the circle. For radius 60 the scale is 120 /
            // 390, about 0.31.
            photo->setScale(radius * 2 / 390);
            put(create<ClippingNode>(makeCircle(radius)), x, 310)->addChild(photo);
            x += radius + 55;
        }
        put(makeShieldMask(), 390, 310)->addChild(Sprite::fromFile("evening.png"));

        // The layer is placed by its bottom left corner, so it reaches from -100 to 100 around the
        // center of the mask. It is added before the inner clipping node and thus lies below it.
        // The inner node tests a mask within a mask.
        auto dim = create<ColorLayer>(colors::white.withAlpha(120), Size{200, 200});
        dim->setPosition({-100, -100});
        auto inner = create<ClippingNode>(makeCircle(50));
        inner->setPosition({20, -20});
        inner->addChild(Sprite::fromFile("evening.png"));
        auto outer = put(makeShieldMask(), 540, 310);
        outer->addChild(dim);
        outer->addChild(inner);
    }

    void addProgress() {
        float y = 225;
        for (const float share : {3.0f, 37.0f, 100.0f}) {
            put(create<ProgressNode>(Sprite::fromFrame("bar.png")), 170, y)->setPercentage(share);
            y -= 32;
        }
        float x = 380;
        for (const float share : {8.0f, 35.0f, 63.0f, 99.0f}) {
            auto ring = put(create<ProgressNode>(Sprite::fromFrame("ring.png"), ProgressNode::Shape::Ring), x, 190);
            ring->setScale(0.5f);
            ring->setPercentage(share);
            x += 68;
        }
    }

    void addShapes() {
        put(create<ColorLayer>(colors::orange.withAlpha(160), Size{120, 70}), 40, 60)->setRotation(15);
        const std::vector<Vec2> points{{0, 0}, {60, 0}, {80, 50}, {30, 80}, {-10, 40}};
        put(create<Polygon>(points, colors::yellow, 6, colors::red), 230, 50);
        put(create<BitmapLabel>("letters.fnt", "YARVEL"), 480, 70)->setColor({172, 172, 29});
    }
};

struct NodeRendering : testing::TestWithParam<int> {};

TEST_P(NodeRendering, DrawsNodesLikeTheReferencePicture) {
    // The folder must be set before the gallery is created, because its constructor already loads
    // pictures.
    setAssetsFolder(std::string(TEST_DATA) + "/assets");
    const float width = static_cast<float>(GetParam());
    // Keeps the proportions of the design area. Width 640 gives height 600, and width 1080 gives
    // 1012.5, which is rounded to 1013.
    DrawnStage stage({width, std::round(width * 600 / 640)});
    director().setDesignResolution({640, 600}, Director::FixedSide::Width);
    stage.show(create<Gallery>());
    expectPicture(stage.drawScene(), "gallery_" + std::to_string(GetParam()));
}

// The widths become the test names and also the endings of the picture names, gallery_640 and
// gallery_1080.
INSTANTIATE_TEST_SUITE_P(Widths, NodeRendering, testing::Values(640, 1080), testing::PrintToStringParamName());

}  // namespace
}  // namespace engine
