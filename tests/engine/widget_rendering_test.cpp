/*
 * Builds one scene with texts, a scrolling list, menu buttons and edit boxes in several states,
 * draws it and compares the result with a reference picture. The gallery's constructor lays
 * everything out downwards from the top edge and keeps three widgets in members, so that
 * useWidgets() can change their state later. The gallery is also the source of its own list's
 * rows. The test sets the design resolution, creates the gallery, shows it and calls useWidgets()
 * before it draws, once for each of two frame sizes.
 */
#include <cmath>

#include "drawing/drawn_stage.h"
#include "engine/device/files.h"
#include "engine/pictures/polygon.h"
#include "engine/scene/clipping_node.h"
#include "engine/scene/color_layer.h"
#include "engine/widgets/check_box.h"
#include "engine/widgets/edit_box.h"
#include "engine/widgets/list_view.h"
#include "engine/widgets/menu.h"

namespace engine {
namespace {

// TEST_DATA must expand to a string literal, because the compiler joins it with the path that
// follows.
constexpr char kBold[] = TEST_DATA "/../../assets/fonts/Lato-Bold.ttf";
constexpr char kMedium[] = TEST_DATA "/../../assets/fonts/Lato-Medium.ttf";
constexpr char kBlack[] = TEST_DATA "/../../assets/fonts/Lato-Black.ttf";
constexpr Color kInk{52, 25, 0};

// The insets keep a border of 20 units unstretched, so a size should exceed 40 in both directions.
// The smallest one used here, 44 by 44, leaves a middle of 4 by 4.
Ref<NineSlice> makeNineSlice(const char* frame, Size size) {
    auto picture = NineSlice::fromFrame(frame);
    picture->setInsets({20, 20, 20, 20});
    picture->setContentSize(size);
    return picture;
}

// Shows texts in asset and system fonts, in all alignments and several scripts, and each widget in all its states.
class WidgetGallery : public GradientLayer, public ListSource {
public:
    // The sheet is added first because the calls below look up pictures by frame name. Positions
    // are computed once from height(): a height of 960 puts the buttons at 230, one of 1280 at
    // 550.
    WidgetGallery() : GradientLayer({60, 30, 140}, {20, 90, 150}) {
        addSpriteSheet("shapes.plist");
        addTexts(height());
        addList(height() - 500);
        addButtons(height() - 730);
        addEditBoxes(height() - 815);
    }

    int rowCount(ListView&) override { return 6; }
    // Six rows of 84 make 504 units, more than the list's height of 330, so there is something to
    // scroll.
    Size rowSize(ListView& list, int) override { return {list.width(), 84}; }
    // Uses the list that is passed in, not list_, which is still empty while the ListView is being
    // constructed.
    Ref<ListRow> makeRow(ListView& list, int index) override {
        static const char* names[] = {"Γιώργος", "Zoë 🎉", "田中 花子", "محمد علي", "안녕하세요", "Ольга"};
        auto row = create<ListRow>();
        auto name = create<Label>(names[index], kBold, 28);
        name->setTextColor(kInk);
        name->setAnchor({0, 0.5f});
        name->setPosition({100, 42});
        row->addChild(name);
        auto photo = Sprite::fromFile("photo.jpg");
        // Makes the photo 64 units high whatever the size of its file, which is the diameter of
        // the circle that clips it.
        photo->setScale(64 / photo->height());
        auto mask = create<ClippingNode>(makeCircle(32));
        mask->setPosition({50, 42});
        mask->addChild(photo);
        row->addChild(mask);
        auto box = makeCheckBox();
        // Rows 1, 3 and 5 are selected and row 3 is disabled as well, so the selected state occurs
        // in enabled and disabled boxes.
        box->setSelected(index % 2 == 1);
        box->setEnabled(index != 3);
        box->setPosition({list.width() - 40, 42});
        row->addChild(box);
        return row;
    }

    // Scrolls the list by half a row, holds a button down and starts editing a name.
    void useWidgets() {
        // The rows exceed the list by 174 units (504 - 330), so an offset of 50 stays in range,
        // and as it is no multiple of 84 it cuts through a row.
        list_->setOffset(list_->minOffset() + Vec2{0, 50});
        pressedButton_->setPressed(true);
        editedBox_->startEditing();
    }

private:
    static Ref<Polygon> makeCircle(float radius) {
        std::vector<Vec2> points;
        for (int i = 0; i < 200; ++i) {
            // 200 steps of 0.0314159 make 6.28318, a full turn, so the last point lies one step
            // before the first and none is doubled.
            const float angle = 0.0314159f * static_cast<float>(i);
            points.push_back({radius * std::cos(angle), radius * std::sin(angle)});
        }
        return create<Polygon>(points, Color{0, 0, 0, 0}, 2, colors::white);
    }
    // Creates new pictures on each call, because a node has one parent and can't be shared between
    // boxes. The pale copies differ from the others only in their opacity of 90.
    static Ref<CheckBox> makeCheckBox() {
        auto pale = makeNineSlice("panel.png", {44, 44});
        pale->setOpacity(90);
        auto mark = Sprite::fromFrame("star.png");
        mark->setScale(0.5f);
        auto paleMark = Sprite::fromFrame("star.png");
        paleMark->setScale(0.5f);
        paleMark->setOpacity(90);
        return create<CheckBox>(CheckBoxPictures{makeNineSlice("panel.png", {44, 44}), nullptr, mark, pale, paleMark});
    }

    // Places the label by its top left corner and returns it, so that callers can chain a setter
    // or keep it for several.
    Ref<Label> addLabel(const std::string& text, const char* font, float size, Vec2 topLeft) {
        auto label = create<Label>(text, font, size);
        label->setAnchor({0, 1});
        label->setPosition(topLeft);
        addChild(label);
        return label;
    }
    // The columns must not overlap: the question's box spans 24 to 344, the broken text starts at
    // 370 and is at most 150 wide, and the right-aligned text ends at 540 + 100 = 640, the design
    // width.
    void addTexts(float top) {
        addLabel("WINNER 1,250", kBlack, 48, {24, top - 16})->setTextColor({255, 205, 60});
        auto question =
            addLabel("Which of these rivers flows through the capital of Hungary?", kBold, 28, {24, top - 84});
        question->setBoxSize({320, 112});
        question->setAlignment(Align::Center, VerticalAlign::Center);
        auto broken = addLabel("A line breaks inside a word only when it is as long as Donaudampfschifffahrt", kMedium,
                               18, {370, top - 84});
        broken->setMaxLineWidth(150);
        broken->setBreaksInsideWords(true);
        auto right = addLabel("right\naligned\nlines", kMedium, 20, {540, top - 20});
        right->setMaxLineWidth(100);
        right->setAlignment(Align::Right);
        addLabel("Small print of 14 points, and the system's own font:", kMedium, 14, {24, top - 205});
        addLabel("Zażółć gęślą jaźń", kMedium, 20, {24, top - 228})->setSystemFont("DejaVu Sans");
        addLabel("turned", kBold, 24, {550, top - 150})->setRotation(-12);
        addLabel("faint", kBold, 24, {550, top - 200})->setOpacity(110);
    }

    void addList(float middle) {
        auto panel = makeNineSlice("panel.png", {592, 380});
        panel->setPosition({320, middle + 40});
        addChild(panel);
        // Leaves equal margins inside the panel: 20 + 552 + 20 = 592 and 25 + 330 + 25 = 380.
        list_ = create<ListView>(this, Size{552, 330});
        list_->setPosition({20, 25});
        panel->addChild(list_);
    }

    // The label is a child of the item and not of one of its pictures, so it stays visible when
    // the item switches between them.
    static Ref<MenuItem> makeButton(const char* text) {
        auto pressed = makeNineSlice("button.png", {170, 60});
        pressed->setColor(colors::grey);
        auto disabled = makeNineSlice("button.png", {170, 60});
        disabled->setOpacity(100);
        auto item = create<MenuItem>(makeNineSlice("button.png", {170, 60}), pressed, disabled, [] {});
        auto label = create<Label>(text, kBold, 26);
        label->setPosition(item->at(0.5f, 0.5f));
        item->addChild(label);
        return item;
    }
    void addButtons(float middle) {
        pressedButton_ = makeButton("PRESSED");
        auto disabled = makeButton("DISABLED");
        disabled->setEnabled(false);
        auto menu = create<Menu>(makeButton("PLAY"), pressedButton_, disabled);
        menu->setPosition({320, middle});
        // Three buttons of 170 and two gaps of 24 take 558 of the 640 units.
        menu->alignInRow(24);
        addChild(menu);
    }

    Ref<EditBox> addEditBox(float x, float y) {
        auto box = create<EditBox>(Size{284, 56}, makeNineSlice("panel.png", {284, 56}));
        box->setFont(kMedium, 26);
        box->setTextColor(kInk);
        box->setPlaceholder("Search friends");
        box->setPosition({x, y});
        addChild(box);
        return box;
    }
    // Boxes of 284 centred on 166 and 474 span 24 to 308 and 332 to 616. The first stays empty to
    // show its placeholder, the second is edited in useWidgets(), and the third holds a text meant
    // to be cut off.
    void addEditBoxes(float y) {
        addEditBox(166, y);
        editedBox_ = addEditBox(474, y);
        editedBox_->setString("The end is where one types");
        addEditBox(166, y - 70)->setString("Cut off where the box ends");
    }

    Ref<ListView> list_;
    Ref<MenuItem> pressedButton_;
    Ref<EditBox> editedBox_;
};

struct WidgetRendering : testing::TestWithParam<Size> {};

// With the width fixed at 640, a frame of 1080 by 2160 is 2160 * 640 / 1080 = 1280 design units
// high. The resolution is set before the gallery is created, because its constructor reads
// height().
TEST_P(WidgetRendering, DrawsWidgetsLikeTheReferencePicture) {
    setAssetsFolder(TEST_DATA "/assets");
    const Size frame = GetParam();
    DrawnStage stage(frame);
    director().setDesignResolution({640, 960}, Director::FixedSide::Width);
    const auto gallery = create<WidgetGallery>();
    stage.show(gallery);
    gallery->useWidgets();
    expectPicture(stage.drawScene(), "widgets_" + std::to_string(static_cast<int>(frame.width)));
}

// The names of the test and of its picture both come from the width, so another frame needs a
// width other than 640 and 1080.
INSTANTIATE_TEST_SUITE_P(Frames, WidgetRendering, testing::Values(Size{640, 960}, Size{1080, 2160}),
                         [](const auto& frame) { return std::to_string(static_cast<int>(frame.param.width)); });

}  // namespace
}  // namespace engine
