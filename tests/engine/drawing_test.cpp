/*
 * Draws small scenes without a display and checks single pixels, draw calls or whole pictures. The
 * fixture loads the test assets and shows an empty root node, to which put adds the nodes of a
 * test. Calling pixelAt draws the scene anew each time, so a check sees every change made before
 * it without a frame step. Only screenshots and particle effects need steps, because they depend
 * on frames or on time. The last two tests need no drawing and therefore do without the fixture.
 */
#include <gmock/gmock.h>

#include <cmath>

#include "circle.h"
#include "drawing/drawn_stage.h"
#include "engine/device/files.h"
#include "engine/drawing/canvas.h"
#include "engine/pictures/nine_slice.h"
#include "engine/pictures/particle_effect.h"
#include "engine/pictures/progress_node.h"
#include "engine/pictures/screenshot.h"
#include "engine/pictures/texture_cache.h"
#include "engine/scene/clipping_node.h"
#include "engine/scene/color_layer.h"
#include "engine/scene/parallax_node.h"
#include "engine/text/bitmap_label.h"
#include "engine/text/label.h"
#include "fresh_data_folder.h"

namespace engine {
namespace {

// Draws on a black frame of 100 x 100 points, with one pixel for each point.
struct Drawing : testing::Test {
    Drawing() {
        // The folder has to be set first, because the sprite sheet is looked up in it by name.
        setAssetsFolder(std::string(TEST_DATA) + "/assets");
        addSpriteSheet("shapes.plist");
        stage.show(root);
    }

    template <typename T>
    Ref<T> put(Node& parent, Ref<T> node, Vec2 position) {
        node->setPosition(position);
        parent.addChild(node);
        return node;
    }
    Ref<ColorLayer> makeSquare(Color color, float side) { return create<ColorLayer>(color, Size{side, side}); }
    // Returns the color of a pixel. The coordinates begin at the bottom left, like those of all points.
    Color pixelAt(int x, int y) { return stage.drawScene().at(x, 99 - y); }

    // The height of 100 belongs together with the 99 in pixelAt, which turns the rows upside down.
    DrawnStage stage{{100, 100}};
    Ref<Node> root = create<Node>();
};

// Clips its children to the rectangle given by its content size, without a stencil node.
struct ClippingBox : Node {
    std::optional<ClipShape> clipShape() const override { return ClipShape{}; }
};

TEST_F(Drawing, DrawsSpritesOfOneTextureTogetherUnlessTheyCoverOtherSprites) {
    for (int i = 0; i < 5; ++i) {
        const float x = 10.0f + 20.0f * static_cast<float>(i);
        put(*root, Sprite::fromFrame("star.png"), {x, 20});
        put(*root, Sprite::fromFile("evening.png"), {x, 80})->setContentSize({20, 20});
    }
    stage.drawScene();
    // The two textures alternate in the order of the nodes, which would take ten calls. The stars
    // at y = 20 touch none of the pictures at y = 80, so each texture can be drawn in one go.
    EXPECT_EQ(stage.window().drawCallCount(), 2);
    put(*root, Sprite::fromFrame("star.png"), {50, 80});
    stage.drawScene();
    // The new star covers a picture, so it must be drawn after the pictures and cannot join the
    // earlier stars.
    EXPECT_EQ(stage.window().drawCallCount(), 3);
}

TEST_F(Drawing, AlignsUnscaledSpritesToWholePixels) {
    const auto photo = loadTexture("photo.jpg");
    // With the anchor at its top left, the sprite moves from (50.3, 49.6) to (50, 50). Its first
    // pixel then fills column 50 and row 49 exactly. Without this step neighboring pixels would
    // blend and the exact comparisons would fail.
    auto sprite = put(*root, Sprite::fromTexture(photo), {50.3f, 49.6f});
    sprite->setAnchor({0, 1});
    EXPECT_EQ(pixelAt(50, 49), photo->image().at(0, 0));
    EXPECT_EQ(pixelAt(99, 0), photo->image().at(49, 49));
    sprite->setFlippedX(true);
    // Flipping shows the last column of the picture, which is 400 pixels wide, at the left edge.
    EXPECT_EQ(pixelAt(50, 49), photo->image().at(399, 0));
}

TEST_F(Drawing, AppliesPixelDensityToAssetsButNotToDownloadedPictures) {
    // The picture has 40 x 20 pixels at 144 dpi. Its columns are red and white in turn, each two pixels wide.
    const FreshDataFolder folder;
    // The same bytes are used in both places, so only the folder decides whether the density
    // counts.
    ASSERT_TRUE(writeFile(writableFolder() + "downloaded.png", readFile("dense.png")));
    EXPECT_EQ(Sprite::fromFile(writableFolder() + "downloaded.png")->contentSize(), (Size{40, 20}));
    const auto sprite = put(*root, Sprite::fromFile("dense.png"), {50.3f, 50});
    // 144 dpi means two pixels for each point, which halves 40 x 20 to 20 x 10. The sprite then
    // covers the columns from 40 to 59, each in a single color.
    EXPECT_EQ(sprite->contentSize(), (Size{20, 10}));
    EXPECT_THAT((std::array{pixelAt(39, 50), pixelAt(40, 50), pixelAt(41, 50), pixelAt(59, 50)}),
                testing::ElementsAre(colors::black, colors::red, colors::white, colors::white));
    // The rectangle is given in points. Point 1 is the white second column, while pixel 1 would
    // still be red.
    sprite->setTextureRect({1, 0, 1, 10});
    EXPECT_EQ(pixelAt(50, 50), colors::white);
}

TEST_F(Drawing, RedrawsLabelsAndClippingStencilsAfterEveryChange) {
    const auto label = create<Label>("HH\nH", "", 30);
    label->setMaxLineWidth(200);
    const auto stencil = makeCircle(40);
    const auto window = put(*root, create<ClippingNode>(stencil), {50, 50});
    window->addChild(label);
    const std::function<void()> changes[] = {[&] { label->setString("HHHHH\nH"); },
                                             [&] { label->setTextColor(colors::yellow); },
                                             [&] { label->setAlignment(Align::Center); },
                                             [&] { label->setSystemFontSize(34); },
                                             [&] { label->setOpacity(200); },
                                             [&] { label->setY(3); },
                                             [&] { stencil->setScale(0.7f); }};
    for (const auto& change : changes) {
        const Image before = stage.drawScene();
        // Two drawings without a change have to be identical. Otherwise a difference after the
        // change would prove nothing.
        EXPECT_TRUE(stage.drawScene().pixels() == before.pixels());
        change();
        // The loop variable refers to an element of the array, so the subtraction gives the index
        // of the change that had no effect.
        EXPECT_FALSE(stage.drawScene().pixels() == before.pixels()) << &change - changes;
    }
}

TEST_F(Drawing, StretchesTheCenterOfANineSliceSmoothly) {
    // Only the right column is white. The center column is black itself, so the gray tones checked
    // below can come only from blending with its neighbor.
    Image image(3, 3, colors::black);
    for (int y = 0; y < 3; ++y) image.at(2, y) = colors::white;
    const auto frame = create<SheetFrame>(create<Texture>(image), Rect(0, 0, 3, 3));
    auto slice = put(*root, NineSlice::fromFrame(frame), {50, 50});
    // The slice reaches from 9 to 91. Both borders keep their width of one pixel and the center
    // grows from 1 to 80.
    slice->setContentSize({82, 3});
    EXPECT_EQ(pixelAt(9, 50), colors::black);
    EXPECT_EQ(pixelAt(90, 50), colors::white);
    EXPECT_GT(pixelAt(80, 50).r, pixelAt(70, 50).r + 5);
    EXPECT_GT(pixelAt(70, 50).r, pixelAt(55, 50).r + 5);
}

TEST_F(Drawing, UpdatesSpritesWhenTheirTextureChanges) {
    auto texture = create<Texture>(Image(40, 40, colors::red));
    put(*root, Sprite::fromTexture(texture), {20, 20});
    EXPECT_EQ(pixelAt(30, 30), colors::red);
    // Picture rows count from the top, so this fills the upper right quarter. The point (30, 30)
    // lies in it and (30, 10) lies below it.
    texture->write(20, 0, Image(20, 20, colors::yellow));
    EXPECT_EQ(pixelAt(30, 30), colors::yellow);
    EXPECT_EQ(pixelAt(30, 10), colors::red);
}

TEST_F(Drawing, ShowsOnlyTheIntersectionOfNestedClippingNodesWithSmoothEdges) {
    // Three nested clipping nodes: a square from (20, 20) to (80, 80), a disc in its center, and the left half of that
    // disc.
    auto box = put(*root, create<ClippingBox>(), {20, 20});
    box->setContentSize({60, 60});
    auto disc = put(*box, create<ClippingNode>(makeCircle(32)), {30, 30});
    // The square reaches from (0, 25) to (50, 75) on the stage, because the origin of the disc
    // node is at (50, 50).
    auto half = put(*disc, create<ClippingNode>(makeSquare(colors::white, 50)), {-50, -25});
    put(*half, makeSquare(colors::red, 300), {-100, -100});
    // Every black point lies outside exactly one of the three shapes, so each check fails if that
    // one shape is ignored. The point (18, 50), for example, is just inside the disc and the half,
    // but left of the box.
    const struct {
        int x, y;
        Color color;
        const char* why;
    } cases[] = {
        {30, 50, colors::red, "inside all three"},     {18, 50, colors::black, "outside the box"},
        {22, 73, colors::black, "outside the disc"},   {52, 50, colors::black, "outside the half"},
        {49, 27, colors::red, "the half's lower end"}, {49, 23, colors::black, "below the half"},
    };
    for (const auto& [x, y, color, why] : cases) EXPECT_EQ(pixelAt(x, y), color) << why;

    half->setVisible(false);
    put(*disc, makeSquare(colors::red, 300), {-100, -100});
    int halfCovered = 0;
    const Image picture = stage.drawScene();
    // On the black background a hard edge would leave only full red or no red. Values in between
    // are pixels that the edge covers in part.
    for (const Color color : picture.pixels()) halfCovered += color.r > 60 && color.r < 200;
    EXPECT_GT(halfCovered, 20) << "the round edge is not smooth";
}

TEST_F(Drawing, HidesTheContentOfNestedClippingBoxesThatDoNotOverlap) {
    auto outer = put(*root, create<ClippingBox>(), {20, 20});
    outer->setContentSize({40, 40});
    auto inner = put(*outer, create<ClippingBox>(), {});
    inner->setContentSize({20, 20});
    put(*inner, makeSquare(colors::red, 100), {-50, -50});
    // At 40 the boxes only touch at a corner, and at 39.99 they share far less than a pixel. Such
    // an empty intersection must hide everything and not be taken for a missing clip.
    for (const float corner : {40.0f, 39.99f}) {
        inner->setPosition({corner, corner});
        EXPECT_EQ(pixelAt(50, 50), colors::black) << corner;
    }
}

TEST_F(Drawing, StencilSpritesClipByAlphaOnlyWhenAThresholdIsSet) {
    // The sprite covers 30 to 70 in both directions. Its left half gets an alpha of 200 and its
    // right half stays transparent.
    auto texture = create<Texture>(Image(40, 40, {255, 255, 255, 0}));
    texture->write(0, 0, Image(20, 40, colors::white.withAlpha(200)));
    auto clip = put(*root, create<ClippingNode>(Sprite::fromTexture(texture)), {50, 50});
    put(*clip, makeSquare(colors::red, 100), {-50, -50});
    // Without a threshold the whole rectangle of the sprite clips, including its transparent half.
    EXPECT_EQ(pixelAt(60, 50), colors::red);
    EXPECT_EQ(pixelAt(80, 50), colors::black);
    clip->setAlphaThreshold(0);
    EXPECT_EQ(pixelAt(40, 50), colors::red);
    EXPECT_EQ(pixelAt(60, 50), colors::black);
    // The alpha of 200 is 200 / 255 = 0.78, which is below this threshold.
    clip->setAlphaThreshold(0.9f);
    EXPECT_EQ(pixelAt(40, 50), colors::black);
}

TEST_F(Drawing, ClippedContentStaysVisibleAtEveryScrollPosition) {
    // The scale and the odd offsets put the clipping edges at changing fractions of a pixel, where
    // rounding could make the two nested clips miss each other.
    root->setScale(1.125f);
    auto list = put(*root, create<ClippingBox>(), {7.04f, 5});
    list->setContentSize({70, 80});
    auto clip = put(*list, create<ClippingNode>(makeSquare(colors::white, 30)), {});
    put(*clip, Sprite::fromFile("evening.png"), {15, 15})->setContentSize({30, 30});
    int timesLost = 0;
    for (int step = 0; step < 300; ++step) {
        // The highest position is 0.13 * 299 = 38.87, so the square of 30 stays within the list's
        // height of 80 and its middle must be visible throughout.
        clip->setPosition({12, 0.13f * static_cast<float>(step)});
        const Vec2 middle = clip->toWorld({15, 15});
        timesLost += pixelAt(static_cast<int>(middle.x), static_cast<int>(middle.y)) == colors::black;
    }
    EXPECT_EQ(timesLost, 0);
}

TEST_F(Drawing, ProgressBarsAndRingsShowTheirPercentage) {
    auto bar =
        put(*root, create<ProgressNode>(Sprite::fromTexture(create<Texture>(Image(80, 20, colors::white)))), {50, 20});
    auto ring = put(*root,
                    create<ProgressNode>(Sprite::fromTexture(create<Texture>(Image(40, 40, colors::white))),
                                         ProgressNode::Shape::Ring),
                    {50, 70});
    // NaN is smaller than no number, so a plain comparison with 0 would let it through.
    for (const float wrong : {-5.0f, std::nanf("")}) {
        bar->setPercentage(wrong);
        EXPECT_EQ(bar->percentage(), 0);
    }
    bar->setPercentage(50);
    // The ring fills clockwise from the top, and 30 % are 108 degrees. That includes three o'clock
    // at 90 degrees, but not five o'clock at 150.
    ring->setPercentage(30);
    EXPECT_EQ(pixelAt(48, 20), colors::white);
    EXPECT_EQ(pixelAt(52, 20), colors::black);
    EXPECT_EQ(pixelAt(60, 80), colors::white) << "at one o'clock";
    EXPECT_EQ(pixelAt(60, 68), colors::white) << "at three o'clock";
    EXPECT_EQ(pixelAt(60, 52), colors::black) << "at five o'clock";
    EXPECT_EQ(pixelAt(40, 80), colors::black) << "at eleven o'clock";
    // Values above 100 show the full ring.
    ring->setPercentage(200);
    EXPECT_EQ(pixelAt(40, 80), colors::white);
}

TEST_F(Drawing, BlendsLayersByTheirAlpha) {
    put(*root, makeSquare({200, 100, 0, 128}, 50), {0, 0});
    // Over black, 200 * 128 / 255 gives 100 and 100 * 128 / 255 gives 50.
    EXPECT_EQ(pixelAt(10, 10), (Color{100, 50, 0}));
    auto gradient = put(*root, create<GradientLayer>(colors::white, colors::black), {0, 0});
    EXPECT_GT(pixelAt(50, 99).r, 250);
    EXPECT_LT(pixelAt(50, 0).r, 5);
    EXPECT_EQ(pixelAt(10, 50), pixelAt(90, 50));
    // A gradient that is fully transparent leaves the background as it was. The checked point lies
    // outside the square below it.
    gradient->setOpacity(0);
    EXPECT_EQ(pixelAt(50, 99), colors::black);
}

TEST_F(Drawing, SavesARequestedScreenshotInTheNextFrame) {
    put(*root, makeSquare(colors::red, 100), {0, 0});
    const FreshDataFolder data;
    const std::string path = writableFolder() + "frame.png";
    std::string saved;
    saveScreenshotInNextFrame("frame.png",
                              [&](bool isSaved, const std::string& where) { saved = isSaved ? where : "failed"; });
    // Nothing is saved yet, because the request waits for a frame. The callback writes to a local
    // variable, so that frame must be drawn before the test ends.
    EXPECT_EQ(saved, "");
    stage.step();
    EXPECT_EQ(saved, path);
    EXPECT_EQ(Image::load(path)->at(50, 50), colors::red);
    // This function saves at once and reports a folder that does not exist by its result.
    EXPECT_FALSE(saveScreenshot("/missing/frame.png"));
}

TEST_F(Drawing, ParticleEffectsRemoveThemselvesWhenFinished) {
    auto effect = put(*root, create<ParticleEffect>("spark.plist"), {50, 50});
    auto nothing = put(*root, create<ParticleEffect>("gone.plist"), {50, 50});
    stage.step();
    // An effect without a readable file has nothing to show and goes away in its first step.
    EXPECT_EQ(nothing->parent(), nullptr);
    stage.run(0.5f);
    stage.drawScene();
    // All particles of the effect are drawn together in a single call.
    EXPECT_EQ(stage.window().drawCallCount(), 1);
    EXPECT_NE(effect->parent(), nullptr);
    stage.run(1);
    EXPECT_EQ(effect->parent(), nullptr);
}

TEST(ParallaxNode, UpdatesChildPositionsImmediatelyWhenItMoves) {
    auto parallax = create<ParallaxNode>();
    auto near = create<Node>();
    auto far = create<Node>();
    parallax->addChild(near, 0, {1, 1}, {10, 0});
    parallax->addChild(far, 0, {0.5f, 0}, {0, 7});
    // A child's own position is relative to the parallax node, so the sum gives the place that is
    // seen. It should be the node's position times the ratio, plus the offset: for far, 100 * 0.5
    // + 0 = 50 and 40 * 0 + 7 = 7.
    const auto inParent = [&](const Node& child) { return parallax->position() + child.position(); };
    parallax->setPosition({100, 40});
    EXPECT_EQ(inParent(*near), (Vec2{110, 40}));
    EXPECT_EQ(inParent(*far), (Vec2{50, 7}));
    parallax->setOffset(*far, {300, 7});
    EXPECT_EQ(inParent(*far), (Vec2{350, 7}));
    // The entry with the ratio and offset must go together with the child, so that later moves do
    // not touch it.
    parallax->removeChild(near);
    ASSERT_EQ(parallax->parallaxChildren().size(), 1u);
    EXPECT_EQ(parallax->parallaxChildren()[0].child.get(), far.get());
}

TEST(BitmapLabel, IsAsWideAsItsLetters) {
    setAssetsFolder(std::string(TEST_DATA) + "/assets");
    EXPECT_EQ(create<BitmapLabel>("letters.fnt", "YA?")->contentSize(), (Size{86, 90}));
    // A missing font yields an empty label instead of an error.
    EXPECT_EQ(create<BitmapLabel>("gone.fnt", "Y")->contentSize(), (Size{0, 0}));
}

}  // namespace
}  // namespace engine
