/*
 * Checks the shared widget helpers: labels, sprites, placement, menus, reloadable lists, drifting
 * clouds, text formatting and the blur. The fixture tests build nodes under `screen`, which the
 * stage shows. Time and input move only when a test asks for it, through `step`, `run` or the
 * touch calls, so a test can look at the state between a touch and the frame that handles it. The
 * blur test instead opens a real SDL window and reads its result back from a picture file.
 */
#include "widgets/kit.h"

#include <gmock/gmock.h>

#include <numeric>

#include "engine/desktop/window.h"
#include "engine/device/missing_files.h"
#include "engine/scene/test_stage.h"
#include "fresh_data_folder.h"
#include "screens/on_screen.h"
#include "shell/preloading.h"
#include "widgets/scenery/scenery.h"
#include "widgets/spare/texture_blur.h"

using namespace engine;
using testing::AllOf;
using testing::ElementsAre;
using testing::Ge;
using testing::Le;

namespace {

// The constructor body runs after both members are initialized, so `stage` and `screen` exist when
// the layer is shown. The aliases below reuse this fixture under other suite names.
class KitTest : public testing::Test {
protected:
    KitTest() { stage.show(screen); }

    TestStage stage;
    Ref<Layer> screen = create<Layer>();
};

using Labels = KitTest;
using Sprites = KitTest;
using NodePlacement = KitTest;
using ReloadedList = KitTest;
using Scenery = KitTest;

// One label goes through all four texts, so the test also covers the way back from the system font
// to the font file. The text "\xC3" is the first byte of a two-byte UTF-8 letter without its
// second byte. The size 24.7 becomes 24, so it is cut off and not rounded.
TEST_F(Labels, KeepTheirFontSizeAndBoxSizeForEveryScript) {
    const auto label = QuobiLabel::createLabelWithTTF("Cafe", fonts::kBold, 24.7f, {200, 80});
    for (const auto& [text, isForeign] : {std::pair("Café", true), {"Cafe", false}, {"\xC3", true}, {"", false}}) {
        label->setString(text);
        EXPECT_EQ(label->usesSystemFont(), isForeign) << text;
        EXPECT_EQ(label->fontSize(), 24);
        EXPECT_EQ(label->contentSize(), (Size{200, 80}));
    }
    // Without its font file a plain ASCII text gives no label, while the Hindi text still gives
    // one.
    EXPECT_FALSE(QuobiLabel::createLabelWithTTF("plain", "fonts/none.ttf", 20));
    EXPECT_TRUE(QuobiLabel::createLabelWithTTF("नमस्ते", "fonts/none.ttf", 20));
}

TEST_F(Sprites, UseAPlaceholderForMissingPicturesAndRecordTheirNames) {
    loadSplashSpriteSheets();
    // Names recorded while the sheets were loading would otherwise appear in the list that is
    // compared at the end.
    clearMissingFiles();
    EXPECT_EQ(makeSprite("cross_btn.png")->pictureName(), "cross_btn.png");
    EXPECT_EQ(makeSprite("unheard_of.png")->pictureName(), "board_9patch.png");
    EXPECT_EQ(makeNineSlice("unheard_of.png")->pictureName(), "board_9patch.png");
    // Two requests for the same missing picture leave one entry.
    EXPECT_THAT(missingFiles(), ElementsAre("unheard_of.png"));
}

TEST_F(NodePlacement, KeepsTheGapBetweenNodesForEveryAnchorAndScale) {
    const auto first = putLeftAligned(*screen, makeColorRectangle(colors::red, {100, 40}), {50, 300});
    const auto second = create<ColorLayer>(colors::red, Size{60, 20});
    second->setScale(0.5f);
    putBeside(*first, second, Side::Right, 10);
    // The first rectangle covers x 50 to 150 and y 280 to 320. The second measures 30 x 10 after
    // scaling, so with a gap of 10 it starts at x 160, and centred on y 300 it starts at y 295.
    EXPECT_EQ(second->bounds(), Rect(160, 295, 30, 10));
    // The lower edge at 280, less the gap of 5 and the height of 20, gives y 255. Centred on x
    // 100, a width of 20 starts at 90.
    EXPECT_EQ(putBelow(*first, makeColorRectangle(colors::red, {20, 20}), 5)->bounds(), Rect(90, 255, 20, 20));
}

// Up to 32 letters the scale alone makes the text fit, so it falls below a half. For 5000 letters
// it stays near a half, because just the beginning is displayed, while `string()` still returns
// the whole text.
TEST_F(Labels, OnlyTextsOfMoreThan32BytesAreTruncated) {
    const auto name = makeLabel("", fonts::kBold, 30);
    for (const auto& [letters, leastScale, mostScale] :
         {std::tuple(3, 1.f, 1.f), {15, 0.5f, 0.99f}, {32, 0.2f, 0.49f}, {5000, 0.5f, 0.51f}}) {
        name->setString(std::string(letters, 'm'));
        shrinkToWidth(*name, 300);
        EXPECT_THAT(name->scale(), AllOf(Ge(leastScale), Le(mostScale))) << letters;
        EXPECT_LE(name->bounds().width, 300.01f) << letters;
        EXPECT_EQ(name->string().size(), letters);
    }
}

// `item` has a default initializer and therefore exists before the constructor body puts it into
// the menu. The scales 0.6 and 0.55 differ so that tests can read from the item whether it is
// pressed.
class MenuItems : public KitTest {
protected:
    MenuItems() {
        item->setPosition(kCenter);
        menu = put(*screen, create<Menu>(item));
        acceptTouchesOnMenu(*menu, {.normal = 0.6f, .pressed = 0.55f});
    }

    static constexpr Vec2 kCenter{300, 300};
    int taps = 0;
    Ref<MenuItem> item = makeButton(makeColorRectangle(colors::red, {100, 100}), [this] { ++taps; });
    Ref<Menu> menu;
};

TEST_F(MenuItems, ShrinkWhilePressedAndRunTheirActionInTheNextFrame) {
    stage.touch(kCenter);
    EXPECT_EQ(item->scale(), 0.55f);
    stage.moveTouch({500, 300});
    EXPECT_EQ(item->scale(), 0.6f);
    stage.moveTouch(kCenter);
    EXPECT_EQ(item->scale(), 0.55f);
    stage.endTouch(kCenter);
    EXPECT_EQ(item->scale(), 0.6f);
    // The end of the touch only queues the action. It runs in the following step, so the count is
    // still zero here.
    EXPECT_EQ(taps, 0);
    stage.step();
    EXPECT_EQ(taps, 1);
}

TEST_F(MenuItems, DoNothingWhenTheTouchMovesAwayOrTheMenuIsRemoved) {
    stage.drag(kCenter, {500, 300});
    stage.step();

    // Disabling the menu in the middle of a touch cancels the touch, and enabling it again must
    // not revive it.
    stage.touch(kCenter);
    menu->setEnabled(false);
    stage.endTouch(kCenter);
    menu->setEnabled(true);
    stage.step();

    // This tap is complete and its action is queued. Removing the menu before the next step has to
    // discard it, although the fixture's `item` still refers to the button.
    stage.tap(kCenter);
    menu->removeFromParent();
    menu = nullptr;
    stage.step();
    EXPECT_EQ(taps, 0);
}

// Every row shows its own index, so the texts on stage tell which rows are visible.
class NumberList : public Layer, public ListSource {
public:
    int count = 50;

private:
    int rowCount(ListView&) override { return count; }
    Size rowSize(ListView&, int) override { return {200, 100}; }
    Ref<ListRow> makeRow(ListView&, int index) override {
        const auto row = create<CustomTableViewCell>();
        put(*row, makeLabel(std::to_string(index), fonts::kBold, 20), {100, 50});
        return row;
    }
};

TEST_F(ReloadedList, KeepsItsScrollPositionWhenTheNumberOfRowsShrinks) {
    const auto numbers = put(*screen, create<NumberList>());
    const auto list = put(*numbers, create<ListView>(numbers.get(), Size{200, 200}));
    // Rows are 100 high and the view 200, so an offset of 1000 from the minimum skips ten rows and
    // shows 10 and 11. Both still exist when 30 rows are left.
    list->setOffset(list->minOffset() + Vec2{0, 1000});
    numbers->count = 30;
    reloadListKeepingScrollPosition(*list);
    EXPECT_THAT(on_screen::texts(), testing::UnorderedElementsAre("10", "11"));

    // With one row the old position is out of range, and the list has to fall back to row 0.
    numbers->count = 1;
    reloadListKeepingScrollPosition(*list);
    EXPECT_THAT(on_screen::texts(), ElementsAre("0"));
}

TEST_F(Scenery, DriftingCloudsNeverShowAGap) {
    const auto clouds = put(*screen, create<DriftingClouds>(3));
    clouds->setPicture(create<Texture>(Image(700, 330)));  // A table can have its own picture of the clouds.
    clouds->setDrifting(true);
    stage.run(1);
    EXPECT_NEAR(clouds->x(), -90, 0.1);
    const float width = clouds->children()[0]->width();
    for (int seconds = 0; seconds < 40; ++seconds) {
        stage.run(1);
        // The braces select the overload of `std::minmax` that returns values. With two separate
        // arguments it would return references to temporaries.
        const auto [left, right] =
            std::minmax({clouds->children()[0]->toWorld({}).x, clouds->children()[1]->toWorld({}).x});
        ASSERT_LE(left, 0);
        ASSERT_NEAR(right - left, width, 0.1);
        // The right copy has to reach the edge at 640, with a tolerance of 4 units.
        ASSERT_GE(right + width, 640 - 4);
    }
}

TEST(TextFormat, SplitsDurationsIntoUnitsAndCapitalizesNonAsciiLetters) {
    // 3725 seconds are 1 hour, 2 minutes and 5 seconds. Days are not grouped further, and a
    // negative duration counts as zero.
    EXPECT_EQ(splitSeconds(400 * 86400 + 3725), (TimeSpan{400, 1, 2, 5}));
    EXPECT_EQ(splitSeconds(-1), TimeSpan{});
    EXPECT_EQ(toUpperCase("Zoë straße жук ნინო 7"), "ZOË STRAßE ЖУК ნინო 7");
    EXPECT_EQ(capitalizeFirstLetter("élan vital"), "Élan vital");
    EXPECT_EQ(capitalizeFirstLetter(""), "");
}

TEST(TextureBlur, KeepsTheTotalBrightnessOfThePicture) {
    const FreshDataFolder folder;
    // SDL reads this variable when its video system starts, so it must be set before the window is
    // opened.
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    const auto window = openWindow("blur", {64, 64});
    Image line(41, 3, colors::black);
    for (int y = 0; y < 3; ++y) line.at(20, y) = colors::white;
    const auto texture = create<Texture>(line);
    // The row is filled by the callback and returned directly after `create`, so this relies on
    // the callback having run by then.
    const auto blurredRow = [&](int radius, int step) {
        std::vector<int> row;
        const auto read = [&] {
            const Image image = Image::load(writableFolder() + "blur.png").value();
            for (int x = 0; x < 41; ++x) row.push_back(image.at(x, 1).r);
        };
        TextureBlur::create(*texture, radius, "blur.png", read, step);
        return row;
    };

    const std::vector<int> row = blurredRow(15, 1);
    // The single white pixel of 255 is spread over its neighbours, and their sum may differ by 8
    // through rounding. Positions 15 and 25 are both 5 away from the white column at 20, hence
    // equal.
    EXPECT_NEAR(std::accumulate(row.begin(), row.end(), 0), 255, 8);
    EXPECT_GT(row.at(15), 0);
    EXPECT_EQ(row.at(15), row.at(25));
    EXPECT_EQ(blurredRow(15, 0).at(20), 255);
    // A radius of 1000 is treated like 64.
    EXPECT_EQ(blurredRow(1000, 1), blurredRow(64, 1));

    // Drawing after a blur must still cover the window up to its corners, so the blur may not
    // leave changed render state behind.
    const auto after = create<ColorLayer>(colors::red, Size{64, 64});
    EXPECT_EQ(window->renderToImage(*after).at(1, 62), colors::red);
}

}  // namespace
