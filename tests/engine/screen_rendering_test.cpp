/*
 * Builds one crowded screen and uses it for two purposes: comparing its drawing with reference
 * pictures and replacing it again and again to see that scenes are destroyed. Screen creates its
 * nodes in its constructor, from back to front, and is itself the source of the rows of its list.
 * The tests set the assets folder and the design resolution first, because the constructor loads
 * files and places nodes by visibleSize(). Text editing starts only after the screen is shown.
 */
#include <cmath>

#include "circle.h"
#include "drawing/drawn_stage.h"
#include "engine/engine.h"

namespace engine {
namespace {

constexpr char kBold[] = "fonts/Lato-Bold.ttf";
constexpr char kBlack[] = "fonts/Lato-Black.ttf";
constexpr Color kViolet{90, 50, 170};

// The tests point the assets folder at the fonts, so pictures and sheets of the test data need
// their full path.
std::string testFile(const std::string& name) { return std::string(TEST_DATA) + "/assets/" + name; }

struct Friend {
    std::string name;
    std::string picture;
    bool isInvited;
};

// A complete screen with all types of visible nodes: a running quiz game, and over it a panel for inviting friends.
class Screen : public Layer, public ListSource {
public:
    Screen() {
        addSpriteSheet(testFile("shapes.plist"));
        put(*this, create<GradientLayer>(Color{120, 60, 210}, Color{30, 130, 210}), {0, 0});
        addTable();
        // Children with equal z are drawn in the order in which they were added, so this
        // half-transparent black darkens the table but not the panel that follows.
        put(*this, create<ColorLayer>(colors::black.withAlpha(160)), {0, 0});
        addPanel();
        put(*this, create<ParticleEffect>(testFile("coins.plist"), 7), visibleSize().at(0.5f, 0));
    }

    void edit() { box_->startEditing(); }

private:
    // Returns the node with its own type, so that the caller can go on setting it up or use it as
    // the parent of further nodes.
    template <typename T>
    static Ref<T> put(Node& parent, Ref<T> node, Vec2 position, int z = 0) {
        node->setPosition(position);
        parent.addChild(node, z);
        return node;
    }
    static Ref<Label> makeLabel(const std::string& string, float size, Color color, const char* font = kBold) {
        auto label = create<Label>(string, font, size);
        label->setTextColor(color);
        return label;
    }

    void addTable() {
        const Size size = visibleSize();
        auto question = makeLabel("Which river crosses the most countries?", 34, colors::white);
        question->setMaxLineWidth(400);
        question->setAlignment(Align::Center);
        put(*this, question, size.at(0.5f, 0.885f));

        auto clock = put(*this, create<ProgressNode>(Sprite::fromFrame("ring.png"), ProgressNode::Shape::Ring),
                         {size.width - 62, size.height - 62});
        clock->setScale(0.75f);
        clock->setPercentage(70);
        put(*this, makeLabel("14", 34, colors::white, kBlack), clock->position());
        auto coin = put(*this, Sprite::fromFrame("coin.png"), {40, size.height - 40});
        // The label is a child of the coin, so its position counts from the coin's corner. With a
        // coin of 48 x 48, {96, 24} lies to the right of it at half its height.
        put(*coin, makeLabel("1,250", 26, colors::yellow), {96, 24});
    }

    void addPanel() {
        auto panel = put(*this, NineSlice::fromFrame("panel.png"), visibleSize().at(0.5f, 0.48f));
        panel->setInsets({20, 20, 20, 20});
        panel->setContentSize({580, 660});
        put(*panel, makeLabel("Invite your friends", 40, kViolet, kBlack), panel->at(0.5f, 0.93f));

        // The list asks this screen for its rows. Six rows of 90 need 540 in a view of 330, so the
        // edges cut through rows and the picture also shows the clipping.
        auto list = put(*panel, create<ListView>(this, Size{520, 330}), {30, 240});
        list->reload();
        list->setOffset({0, -22});

        auto background = NineSlice::fromFrame("panel.png");
        background->setInsets({20, 20, 20, 20});
        box_ = put(*panel, create<EditBox>(Size{400, 60}, background), {235, 195});
        box_->setFont(kBold, 28);
        box_->setTextColor(kViolet);
        box_->setString("Zoë");
        auto small = makeLabel("Small print in the system's font: one coin for each friend who comes to the table.", 17,
                               colors::grey);
        // Replaces the font file and size given to makeLabel(). The reference picture therefore
        // depends on this font being installed.
        small->setSystemFont("DejaVu Sans");
        small->setSystemFontSize(15);
        small->setMaxLineWidth(330);
        // The position now means the middle of the left edge, so the text starts at the same x
        // however wide it is.
        small->setAnchor({0, 0.5f});
        put(*panel, small, {38, 135});

        auto bar = put(*panel, create<ProgressNode>(Sprite::fromFrame("bar.png")), {188, 80});
        bar->setPercentage(62);
        auto invite = create<MenuItem>(NineSlice::fromFrame("button.png"), [] {});
        put(*invite, makeLabel("Invite", 28, colors::white, kBlack), {45, 30});
        put(*panel, create<Menu>(invite), {480, 105});
    }

    int rowCount(ListView&) override { return static_cast<int>(friends_.size()); }
    Size rowSize(ListView& list, int) override { return {list.width(), 90}; }
    // The index is used unchecked and has to stay below rowCount().
    Ref<ListRow> makeRow(ListView&, int index) override {
        const auto& [name, picture, isInvited] = friends_[index];
        auto row = create<ListRow>();
        auto avatar = put(*row, create<ClippingNode>(makeCircle(38)), {48, 45});
        // 78 x 76 keeps the proportions of the photo of 400 x 390, since both ratios are about
        // 1.026. The size is set after the sprite is in place, on the reference that put()
        // returns.
        put(*avatar, Sprite::fromFile(testFile(picture)), {0, 0})->setContentSize({78, 76});
        auto label = put(*row, makeLabel(name, 30, kViolet), {105, 45});
        label->setAnchor({0, 0.5f});
        auto check = create<CheckBox>(CheckBoxPictures{.box = Sprite::fromFrame("beat4.png"),
                                                       .pressedBox = nullptr,
                                                       .mark = Sprite::fromFrame("star.png"),
                                                       .disabledBox = nullptr,
                                                       .disabledMark = nullptr});
        check->setSelected(isInvited);
        put(*row, check, {480, 45});
        put(*row, create<ColorLayer>(kViolet.withAlpha(40), Size{500, 2}), {10, 0});
        return row;
    }

    // Initialized before the constructor body runs, which matters because the body already fills
    // the list from it. The names mix several scripts, one written from right to left, and an
    // emoji, so the picture also covers their drawing.
    const std::vector<Friend> friends_{{"Anna", "photo.jpg", false}, {"Jürgen Groß", "evening.png", true},
                                       {"Мария", "photo.jpg", true}, {"山田 花子", "evening.png", false},
                                       {"ليلى", "photo.jpg", true},  {"Zoë 🎉", "evening.png", false}};
    Ref<EditBox> box_;
};

struct ScreenRendering : testing::TestWithParam<int> {};

TEST_P(ScreenRendering, DrawsATypicalScreenLikeTheReferencePicture) {
    setAssetsFolder(TEST_DATA "/../../assets");
    // 640 gives a window of 640 x 960, the same as the design. 1080 gives 1080 x 2160: with the
    // width fixed at 640 the scale is 1.6875, and the visible height grows from 960 to 2160 /
    // 1.6875 = 1280.
    DrawnStage stage({static_cast<float>(GetParam()), GetParam() == 640 ? 960.0f : 2160.0f});
    director().setDesignResolution({640, 960},
                                   GetParam() == 640 ? Director::FixedSide::Height : Director::FixedSide::Width);
    auto screen = create<Screen>();
    stage.show(screen);
    // Time passes so that the particles are under way. No step follows edit(), so the picture
    // shows the edit box just as editing begins.
    stage.run(0.6f);
    screen->edit();
    expectPicture(stage.drawScene(), "screen_" + std::to_string(GetParam()));
}

// With the sanitizers, this test finds memory leaks and uses after free that are caused by scene changes.
TEST(SceneChange, DestroysThePreviousScene) {
    setAssetsFolder(TEST_DATA "/../../assets");
    DrawnStage stage({320, 480});
    director().setDesignResolution({640, 960}, Director::FixedSide::Height);
    // Empty in the first round, so the check after show() passes there. Later it watches the
    // screen of the previous round, whose last Ref in the test ended with that round.
    Weak<Node> former;
    for (int change = 0; change < 100; ++change) {
        auto screen = create<Screen>();
        stage.show(screen);
        EXPECT_FALSE(former);
        former = screen;
        screen->edit();
        stage.type("!");
        // The next scene change happens during this drag, while animations run.
        stage.touch(visibleSize().at(0.3f, 0.55f));
        // The end of the drag moves from 0.2 to 0.2 + 0.006 * 99 = 0.794 of the height. As the
        // touch starts at 0.55, the rounds cover drags in both directions and of many lengths.
        stage.moveTouch(visibleSize().at(0.3f, 0.2f + 0.006f * static_cast<float>(change)));
        stage.step(0.05f);
    }
    // The loop checks a screen one round later, so the last one needs this extra scene change.
    stage.show(create<Layer>());
    EXPECT_FALSE(former);
}

// The number becomes part of the test's name and matches the name of its reference picture, such
// as screen_640.
INSTANTIATE_TEST_SUITE_P(Widths, ScreenRendering, testing::Values(640, 1080), testing::PrintToStringParamName());

}  // namespace
}  // namespace engine
