/*
 * Measures labels through their width, height and line count, and draws them on a canvas that
 * records vertices instead of painting. Most expected sizes come from other labels measured with
 * the same font, so the tests do not depend on exact font metrics. The drawing tests share the
 * glyph atlas, for which each RecordingCanvas begins a new frame. They check the position, color
 * and texture of the letters from the recorded quads of six vertices.
 */
#include "engine/text/label.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>
#include <set>

#include "engine/device/files.h"
#include "engine/device/missing_files.h"
#include "engine/drawing/canvas.h"
#include "engine/pictures/texture.h"
#include "engine/scene/test_stage.h"
#include "engine/text/glyph_atlas.h"
#include "engine/text/text_layout.h"

// Tests labels without a stage or a window, because panels measure their labels before they are shown.
namespace engine {
namespace {

using testing::Each;
using testing::FloatNear;

constexpr char kBold[] = "fonts/Lato-Bold.ttf";
constexpr float kTolerance = 0.01f;

struct LabelTest : testing::Test {
    LabelTest() { setAssetsFolder(TEST_DATA "/../../assets"); }
    // The list of missing files outlives a test, so it is cleared here. Otherwise one test would
    // find the files that another one has reported.
    ~LabelTest() override { clearMissingFiles(); }

    static float widthOf(const std::string& text) { return create<Label>(text, kBold, 20)->width(); }
};

TEST_F(LabelTest, SizeDependsOnItsTextAndFontSize) {
    auto label = create<Label>("Hamburg", kBold, 20);
    const Size small = label->contentSize();
    EXPECT_GT(small.width, 60);
    EXPECT_FLOAT_EQ(small.height, label->lineHeight());
    EXPECT_GE(label->lineHeight(), 20);

    // 41 / 20 = 2.05, so both dimensions must grow by this factor without being rounded to whole
    // points.
    label->setFont(kBold, 41);
    EXPECT_NEAR(label->width(), small.width * 2.05f, kTolerance);
    EXPECT_NEAR(label->height(), small.height * 2.05f, kTolerance);

    label->setFont(kBold, 20);
    label->setString("");
    // An empty label has no width but keeps the height of one line, so a layout does not jump when
    // text arrives.
    EXPECT_EQ(label->contentSize(), Size(0, small.height));
    EXPECT_GT(widthOf(" Bonn"), widthOf("Bonn"));
    EXPECT_GT(widthOf("Bonn "), widthOf("Bonn"));
}

TEST_F(LabelTest, BreaksLinesAtTheMaximumWidth) {
    const float longWord = widthOf("incomprehensibilities");
    // The first case has exactly the width of its text and must stay on one line, so rounding must
    // not cause a break. In the second, the space at the break does not count towards the width.
    // In the third, "\r\n" is one break, and single carriage returns add neither a line nor width.
    // An unbreakable word may be wider than the maximum.
    const struct {
        std::string text;
        float lineWidth;
        bool insideWords;
        int lines;
        float width;
    } cases[] = {
        {"one two three", widthOf("one two three"), false, 1, widthOf("one two three")},
        {"one two three", widthOf("one two"), false, 2, widthOf("one two")},
        {"one\r\n\rtwo\r", 500, false, 2, widthOf("two")},
        // Without a maximum width, line breaks become spaces: names and similar texts have no space for a second line.
        {"one\r\ntwo\xE2\x80\xA8three\xE2\x80\xA9", 0, false, 1, widthOf("one two three ")},
        {"an incomprehensibilities", longWord * 0.9f, false, 2, longWord},
        // A word is broken only if it does not fit into a line of its own.
        {"an incomprehensibilities", longWord, true, 2, longWord},
        {"incomprehensibilities", longWord * 0.6f, true, 2, longWord * 0.6f},
    };
    for (const auto& [text, lineWidth, insideWords, lines, width] : cases) {
        SCOPED_TRACE(text + " with the line width " + std::to_string(lineWidth));
        auto label = create<Label>(text, kBold, 20);
        label->setMaxLineWidth(lineWidth);
        label->setBreaksInsideWords(insideWords);
        EXPECT_EQ(label->lineCount(), lines);
        // When a word is broken inside, the lines end at the last letter that fits, so the width
        // may fall short of the limit by up to about one letter. The other cases must match
        // closely.
        EXPECT_NEAR(label->width(), width, insideWords && lineWidth < longWord ? 10 : kTolerance);

        // With a box, the lines break at the same places, but the label is as wide as the box.
        label->setMaxLineWidth(0);
        // A box width of 0 means that the box sets no width. The label then has the width of its
        // text, as in the case with the line width 0.
        label->setBoxSize({lineWidth, 0});
        EXPECT_EQ(label->lineCount(), lines);
        EXPECT_EQ(label->width(), lineWidth > 0 ? lineWidth : width);
    }
}

TEST_F(LabelTest, UsesTheFixedWidthOrHeightOfItsBoxInsteadOfTheTextSize) {
    auto label = create<Label>("one two three", kBold, 20);
    // For a label, setting the content size sets its box. The 0 leaves the width to the text.
    label->setContentSize({0, 100});
    EXPECT_EQ(label->contentSize(), Size(widthOf("one two three"), 100));
    label->setBoxSize({300, 0});
    EXPECT_EQ(label->contentSize(), Size(300, label->lineHeight()));
    // The maximum width decides where lines break, even though the box has room for the whole
    // text. The box still decides the width of the label.
    label->setMaxLineWidth(widthOf("one two"));
    EXPECT_EQ(label->contentSize(), Size(300, 2 * label->lineHeight()));
}

TEST_F(LabelTest, ChangesItsFontUnlessTheFontFileIsInvalid) {
    auto label = create<Label>("Text", kBold, 20);
    const float width = label->width();
    EXPECT_FALSE(label->usesSystemFont());
    // A failed change must leave the size alone too. If 50 were kept, the width would be 2.5 times
    // as large.
    EXPECT_FALSE(label->setFont("fonts/none.ttf", 50));
    EXPECT_FALSE(label->setFont("fonts/Lato-LICENSE.txt", 50));
    EXPECT_EQ(label->width(), width);
    EXPECT_THAT(missingFiles(), testing::UnorderedElementsAre("fonts/none.ttf", "fonts/Lato-LICENSE.txt"));

    // Until a system font is named, the label keeps its previous font file.
    label->setSystemFontSize(40);
    EXPECT_TRUE(label->usesSystemFont());
    EXPECT_NEAR(label->width(), 2 * width, kTolerance);
    label->setSystemFont("DejaVu Sans");
    const float other = label->width();
    // The width must differ from that of the previous font at the same size, 40. This shows that
    // the typeface has really changed.
    EXPECT_GT(std::abs(other - 2 * width), 1);
    EXPECT_TRUE(label->setFont(kBold, 20));
    EXPECT_EQ(label->width(), width);
    EXPECT_FALSE(label->usesSystemFont());
    // A font file is also accepted as the name of a system font. The size is 20 again since the
    // last call of setFont(), so the width matches exactly.
    label->setSystemFont(kBold);
    EXPECT_EQ(label->width(), width);
    // An unknown family must fall back to some other font instead of leaving the label empty.
    label->setSystemFont("no such family");
    EXPECT_GT(label->width(), 0);
}

TEST_F(LabelTest, HasAFiniteSizeForInvalidUtf8AndVeryLongTexts) {
    using namespace std::string_literals;
    // The texts include UTF-8 sequences that end too early, a zero byte, lone line breaks and a
    // very long word. The `s` suffix keeps the zero byte, at which a plain C string would end.
    for (const auto& text : {"\xC3"s, "a\0b"s, "\xF0\x9F\x98"s, "\r"s, std::string(100000, 'x'), "\xE2\x80\xA8"s}) {
        auto label = create<Label>(text, kBold, 20);
        EXPECT_EQ(label->string(), text);
        EXPECT_TRUE(std::isfinite(label->width()));
        EXPECT_GE(label->lineCount(), 1);
    }
    // An invalid byte is shown as something visible and is not silently dropped.
    EXPECT_GT(widthOf("a\xC3"), widthOf("a"));
}

TEST_F(LabelTest, LimitsTheWidthAndTheNumberOfLinesOfVeryLongTexts) {
    std::string text;
    // Makes 40,000 characters. Without a maximum width the breaks become spaces and the text would
    // be one huge line. With one, it would have 20,000 lines. Both are cut for the layout, while
    // string() still returns the complete text.
    for (int line = 0; line < 20'000; ++line) text += "a\n";
    auto label = create<Label>(text, kBold, 20);
    EXPECT_LT(label->width(), 50'000);
    label->setMaxLineWidth(500);
    EXPECT_LT(label->lineCount(), 200);
    EXPECT_EQ(label->string(), text);
}

TEST_F(LabelTest, HasGlyphsForIndianScripts) {
    // The style names one font file, so letters that this file lacks must come from other
    // installed fonts. Pango sets the unknown flag on a glyph for which it has found no font.
    const TextStyle style{typefaceFromFile(kBold), 20};
    for (const char* text : {"नमस्ते", "வணக்கம்", "নমস্কার", "నమస్కారం", "ನಮಸ್ಕಾರ", "നമസ്കാരം", "નમસ્તે", "ਸਤਿ", "ନମସ୍କାର", "₹"}) {
        const auto lines = layOutText(text, style);
        for (const PlacedGlyph& glyph : lines.front().glyphs)
            EXPECT_FALSE(glyph.glyph & PANGO_GLYPH_UNKNOWN_FLAG) << text;
    }
}

// A canvas that stores the vertices of the letters that are drawn on it.
struct RecordingCanvas : Canvas {
    // Does what a real canvas does before a node is drawn: it sets the transform and tint of the
    // item and begins an atlas frame. Creating a canvas therefore counts as a new frame.
    RecordingCanvas(float pixels, Transform transform, Color tint) : pixels(pixels) {
        beginItem({.node = nullptr, .toWorld = transform, .tint = tint, .clip = nullptr});
        glyphAtlas().beginFrame();
    }
    void drawTriangles(const Texture* shown, std::span<const Vertex> added) override {
        // Only the last texture is kept, while the vertices of all calls are collected.
        texture = shown;
        vertices.insert(vertices.end(), added.begin(), added.end());
    }
    float pixelsPerPoint() const override { return pixels; }

    float pixels;
    const Texture* texture = nullptr;
    std::vector<Vertex> vertices;
};

TEST_F(LabelTest, AlignsItsLettersToWholePixels) {
    auto label = create<Label>("Crisp at any size", kBold, 19);
    label->setAlignment(Align::Center, VerticalAlign::Center);
    // The odd size, the centering and the uneven translation below put the letters between pixels
    // unless the label corrects their positions.
    label->setBoxSize({301, 77});
    for (const float pixels : {1.0f, 1.6875f, 2.25f}) {
        for (const float scale : {1.0f, 0.75f}) {
            const Transform transform{scale, 0, 0, scale, 10.3f, 20.7f};
            RecordingCanvas canvas(pixels, transform, colors::white);
            label->draw(canvas);
            // The text has 14 letters without its spaces, which need no quad. That makes 84
            // vertices.
            ASSERT_EQ(canvas.vertices.size(), 14 * 6) << "one quad for each letter";
            std::vector<float> offPixels, offTexels;
            for (std::size_t i = 0; i < canvas.vertices.size(); i += 6) {
                // The first and the last vertex of a quad are opposite corners, which is enough to
                // know its position and size.
                const Vertex& low = canvas.vertices[i];
                const Vertex& high = canvas.vertices[i + 5];
                const Vec2 from = transform(low.position) * pixels;
                const Vec2 to = transform(high.position) * pixels;
                offPixels.insert(offPixels.end(), {from.x - std::round(from.x), from.y - std::round(from.y)});
                // A quad must cover as many pixels as texels, or the letter would be blurred: 12
                // pixels for 12 texels give 0. The texture's y runs against that of the position,
                // so the next line subtracts in the other order.
                offTexels.push_back(to.x - from.x - (high.texture.x - low.texture.x));
                offTexels.push_back(to.y - from.y - (low.texture.y - high.texture.y));
            }
            EXPECT_THAT(offPixels, Each(FloatNear(0, 0.01f)));
            EXPECT_THAT(offTexels, Each(FloatNear(0, 0.01f)));
        }
    }
}

// When the glyph atlas is full, it removes the letters of sizes that are not shown any more. The letters of visible
// labels must stay.
TEST_F(LabelTest, VisibleLettersDoNotDisappearWhenTheGlyphAtlasIsFull) {
    // Adds up the opacity of all texels of the first letter. The sum changes if its place in the
    // atlas is cleared or given to another letter.
    const auto coverOf = [](const RecordingCanvas& canvas) {
        const Vertex& topLeft = canvas.vertices[2];
        const Vertex& bottomRight = canvas.vertices[1];
        int cover = 0;
        for (int y = static_cast<int>(topLeft.texture.y); y < static_cast<int>(bottomRight.texture.y); ++y) {
            for (int x = static_cast<int>(topLeft.texture.x); x < static_cast<int>(bottomRight.texture.x); ++x) {
                cover += canvas.texture->image().at(x, y).a;
            }
        }
        return cover;
    };
    auto label = create<Label>("W", kBold, 20);
    TestStage stage;
    int cover = 0;
    std::set<const Texture*> textures;
    for (int size = 0; size < 100; ++size) {
        stage.step();
        RecordingCanvas stays(1, {}, colors::white);
        label->draw(stays);
        // At 15 to 19.95 pixels per point, the 20-point letter is 300 to 399 pixels large and
        // differs in size each time. It needs new space in every round, until the atlas is full.
        RecordingCanvas changes(15 + 0.05f * static_cast<float>(size), {}, colors::white);
        label->draw(changes);
        if (size == 0) cover = coverOf(stays);
        ASSERT_EQ(coverOf(stays), cover);
        // The large letter has at least 15 x 15 = 225 times the area of the small one, so 100
        // times the cover leaves a wide margin.
        ASSERT_GT(coverOf(changes), 100 * cover);
        textures.insert(stays.texture);
    }
    // The small letter must have moved to another texture at least once. Otherwise the atlas was
    // never full and the test would prove nothing.
    EXPECT_GT(textures.size(), 1u);
}

TEST_F(LabelTest, SpreadsTheDrawingOfManyNewLettersOverSeveralFrames) {
    std::string text;
    // Builds 512 different three-byte characters. The last byte counts from 0x80 to 0xBF, and
    // after every 64 characters the middle byte goes up by one, from 0xB8 to 0xBF.
    for (int i = 0; i < 512; ++i) text += {'\xE4', static_cast<char>(0xB8 + i / 64), static_cast<char>(0x80 + i % 64)};
    auto label = create<Label>(text, kBold, 20);
    const auto lettersDrawn = [&] {
        RecordingCanvas canvas(1, {}, colors::white);
        label->draw(canvas);
        return canvas.vertices.size() / 6;
    };
    const auto revision = label->drawingRevision();
    // The first frame leaves some letters out. The label must then raise its drawing revision by
    // itself, and the second frame adds the rest.
    EXPECT_LT(lettersDrawn(), 512);
    EXPECT_GT(label->drawingRevision(), revision) << "otherwise the label would not be drawn again";
    EXPECT_EQ(lettersDrawn(), 512);
}

TEST_F(LabelTest, TextColorAppliesToLettersButNotToEmoji) {
    auto label = create<Label>("a😀", kBold, 20);
    label->setTextColor({200, 100, 0});
    RecordingCanvas canvas(1, {}, Color{128, 255, 255, 100});
    label->draw(canvas);
    ASSERT_EQ(canvas.vertices.size(), 2 * 6);
    // The text color is multiplied by the tint: 200 * 128 / 255 is about 100 for red, and the
    // tint's alpha of 100 remains. The emoji keeps its own colors and takes only the alpha.
    EXPECT_EQ(canvas.vertices.front().color, Color(100, 100, 0, 100));
    EXPECT_EQ(canvas.vertices.back().color, Color(255, 255, 255, 100));
}

}  // namespace
}  // namespace engine
