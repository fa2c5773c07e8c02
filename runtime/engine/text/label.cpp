/*
 * Lays out a label's text on demand and draws it as quads from the shared glyph atlas. Setters
 * change the stored text, style or box and drop the cached lines; the next query of the size or
 * lines, or the next draw, lays the text out again. Colour and alignment take a new drawing
 * revision but keep the lines. While drawing, each glyph gets a scale and a pixel offset from a
 * positioner and then joins a batch, which is drawn whenever the texture changes and once more at
 * the end.
 */
#include "engine/text/label.h"

#include <algorithm>
#include <cmath>

#include "engine/device/files.h"
#include "engine/drawing/canvas.h"
#include "engine/text/glyph_atlas.h"
#include "engine/text/text_layout.h"

namespace engine {

// Holds both width limits as they were set, because `style.maxLineWidth` contains only the
// narrower of them. Whatever changes the layout must go through setStyle() or invalidateLayout(),
// or the cached lines stay out of date.
struct Label::Text {
    std::string string;
    TextStyle style;
    std::string fontFile;
    std::string systemFont;
    bool usesSystemFont = true;
    Color color;
    Size boxSize;
    float maxLineWidth = 0;
    Align horizontalAlign = Align::Left;
    VerticalAlign verticalAlign = VerticalAlign::Top;

    // Computed on demand by currentLines().
    mutable std::vector<TextLine> lines;
    // The box size, with each side that is 0 replaced by the measured one. Out of date while
    // `lines` is empty.
    mutable Size size;

    std::uint64_t revision = newDrawingRevision();

    // Empty lines mark the layout as out of date. This works because layOutText() returns at least
    // one line, even for an empty text.
    void invalidateLayout() {
        lines.clear();
        revision = newDrawingRevision();
    }
    void setStyle(const TextStyle& newStyle) {
        if (style == newStyle) return;
        style = newStyle;
        invalidateLayout();
    }
    const std::vector<TextLine>& currentLines() const {
        if (lines.empty()) {
            lines = layOutText(string, style);
            size = boxSize;
            if (size.width == 0) {
                for (const TextLine& line : lines) size.width = std::max(size.width, line.width);
            }
            if (size.height == 0) size.height = height();
        }
        return lines;
    }
    // Counts the cached lines, so currentLines() must run first. Otherwise the result is 0.
    float height() const { return static_cast<float>(lines.size()) * style.lineHeight(); }

    // The style keeps a pointer to the typeface, which must therefore outlive the label's use of
    // it.
    void setFont(const Typeface& typeface, float size) {
        TextStyle wanted = style;
        wanted.typeface = &typeface;
        // A text cannot be drawn in size 0 or in an infinite size.
        wanted.size = std::clamp(size, 1.0f, 2000.0f);
        setStyle(wanted);
    }
    void setSystemFont(float size) {
        usesSystemFont = true;
        // Without a system font, the last file from Label::setFont() is used. A name counts as a
        // file only if fullPath() finds a path for it; if that file gives no typeface, the name is
        // tried as a family.
        const std::string& name = systemFont.empty() ? fontFile : systemFont;
        const Typeface* file = fullPath(name).empty() ? nullptr : typefaceFromFile(name);
        setFont(file ? *file : typefaceFromFamily(name), size);
    }

    void updateLineWidth() {
        TextStyle wanted = style;
        // A limit of 0 or less means no limit, so it never wins against a real one. Limits of 200
        // and 150 give 150, 200 and 0 give 200, and 0 and 0 give 0.
        const auto isNarrower = [](float a, float b) { return a > 0 && (b <= 0 || a < b); };
        wanted.maxLineWidth = isNarrower(maxLineWidth, boxSize.width) ? maxLineWidth : boxSize.width;
        setStyle(wanted);
    }
};

namespace {

// The largest size of a letter picture, in window pixels. Larger letters are drawn by stretching such a picture.
constexpr float kMaxLetterSize = 400;

// Chooses the scale and the positions of letter pictures. If the pictures are drawn upright and in their own size,
// letters begin at quarters of a pixel and baselines lie on whole pixels, which makes the text crisp.
class GlyphPositioner {
public:
    GlyphPositioner(const Canvas& canvas, float fontSize)
        : toWorld_(canvas.toWorld()), pixelsPerPoint_(canvas.pixelsPerPoint()) {
        // The root of the determinant is the mean scale of both axes, and rotation does not change
        // it.
        const float own = std::sqrt(std::abs(toWorld_.a * toWorld_.d - toWorld_.b * toWorld_.c));
        // Rounds the scale, because otherwise a growing label would need new pictures of its letters in each frame.
        const float steps = std::max(std::round(own * 20), 1.0f);
        // Steps are twentieths. An own scale of 1.03 becomes 21 steps, or 1.05, which is 2.1
        // pixels per point on a screen with 2. The cap for a font size of 100 is 4 pixels per
        // point.
        scale_ = std::min(pixelsPerPoint_ * steps / 20, kMaxLetterSize / fontSize);
        // The rounded scale must match the real one. In the example above, 2.06 differs from 2.1,
        // so the letters are not aligned to pixels. A mirrored axis has a negative factor and
        // fails as well.
        const auto isOwn = [&](float factor) { return std::abs(factor * pixelsPerPoint_ - scale_) < 0.0001f * scale_; };
        isPixelAligned_ = toWorld_.b == 0 && toWorld_.c == 0 && isOwn(toWorld_.a) && isOwn(toWorld_.d);
    }

    float scale() const { return scale_; }

    struct Start {
        Vec2 point;
        int offsetInQuarterPixels;
    };
    Start snapToPixels(Vec2 point) const {
        if (!isPixelAligned_) return {point, 0};
        const Vec2 pixel = toWorld_(point) * pixelsPerPoint_;
        const float quarters = std::round(pixel.x * 4);
        // Rounding down keeps the offset between 0 and 3, also left of the origin. Pixel 10.3
        // gives 41 quarters, so whole pixel 10 and offset 1; pixel -0.3 gives -1 quarter, so whole
        // pixel -1 and offset 3.
        const float whole = std::floor(quarters / 4);
        const Vec2 start{whole, std::round(pixel.y)};
        // Moves the point by the rounding error, converted back from pixels to points. The offset
        // is not part of the point, because the picture already contains it.
        return {point + (start - pixel) * (1 / scale_), static_cast<int>(quarters - whole * 4)};
    }

private:
    Transform toWorld_;
    float pixelsPerPoint_;
    float scale_ = 1;
    bool isPixelAligned_ = false;
};

// Collects letters that are in the same texture, so that a label usually needs only one call of drawTriangles().
class LetterBatch {
public:
    // The vertices live in a vector of the canvas, so nothing else may use that vector while the
    // batch exists. Glyphs are measured in size kLayoutFontSize, and `fontScale_` converts the
    // scale for the atlas accordingly.
    LetterBatch(Canvas& canvas, Color color, float fontSize)
        : canvas_(canvas),
          vertices_(canvas.scratchVertices()),
          color_(color),
          fontScale_(fontSize / kLayoutFontSize),
          positioner_(canvas, fontSize) {}
    // Draws the last batch, so a label is complete only when its LetterBatch goes out of scope.
    ~LetterBatch() { flush(); }

    void add(const PlacedGlyph& glyph, Vec2 position) {
        const GlyphPositioner::Start start = positioner_.snapToPixels(position);
        const GlyphPicture& picture = glyphAtlas().picture(glyph.font, glyph.glyph, positioner_.scale() * fontScale_,
                                                           start.offsetInQuarterPixels);
        if (!picture.texture) return;
        // Must come before `texture_` changes, because flush() draws the collected letters with
        // the old texture. Blank glyphs have returned by now and do not split a batch.
        if (picture.texture != texture_) flush();
        texture_ = picture.texture;
        const float points = 1 / positioner_.scale();
        // Coloured pictures such as emoji take only the opacity of the text.
        const Color color = picture.isColored ? colors::white.withAlpha(color_.a) : color_;
        const Rect target(start.point + picture.offset * points, picture.textureRect.size() * points);
        const auto corners = makeQuad(target, picture.textureRect, color);
        vertices_.insert(vertices_.end(), corners.begin(), corners.end());
    }

private:
    void flush() {
        if (!vertices_.empty()) canvas_.drawTriangles(texture_, vertices_);
        vertices_.clear();
    }

    Canvas& canvas_;
    std::vector<Vertex>& vertices_;
    Color color_;
    float fontScale_;
    GlyphPositioner positioner_;
    const Texture* texture_ = nullptr;
};

}  // namespace

Label::Label(std::string text, const std::string& fontFile, float fontSize) : text_(std::make_unique<Text>()) {
    setAnchor({0.5f, 0.5f});
    text_->string = std::move(text);
    // One of the two calls sets a typeface in each case. lineHeight() and draw() rely on that,
    // because they use the pointer without a check.
    if (fontFile.empty() || !setFont(fontFile, fontSize)) text_->setSystemFont(fontSize);
}

Label::~Label() = default;

void Label::setString(const std::string& text) {
    if (text == text_->string) return;
    text_->string = text;
    text_->invalidateLayout();
}

const std::string& Label::string() const { return text_->string; }

bool Label::setFont(const std::string& file, float size) {
    const Typeface* typeface = typefaceFromFile(file);
    if (!typeface) return false;
    text_->fontFile = file;
    text_->usesSystemFont = false;
    text_->setFont(*typeface, size);
    return true;
}

void Label::setSystemFont(const std::string& name) {
    text_->systemFont = name;
    text_->setSystemFont(fontSize());
}

void Label::setSystemFontSize(float size) { text_->setSystemFont(size); }

bool Label::usesSystemFont() const { return text_->usesSystemFont; }
float Label::fontSize() const { return text_->style.size; }

void Label::setTextColor(Color color) {
    text_->color = color;
    // Colour does not affect the layout, so the cached lines stay.
    text_->revision = newDrawingRevision();
}

void Label::setBoxSize(Size size) {
    if (size == text_->boxSize) return;
    text_->boxSize = size;
    // Needed even if the line width stays the same, because the cached size also depends on the
    // height of the box.
    text_->invalidateLayout();
    text_->updateLineWidth();
}

void Label::setMaxLineWidth(float width) {
    text_->maxLineWidth = width;
    text_->updateLineWidth();
}

void Label::setTruncationWidth(float width) {
    TextStyle style = text_->style;
    style.truncationWidth = width;
    text_->setStyle(style);
}

void Label::setAlignment(Align horizontal, VerticalAlign vertical) {
    text_->horizontalAlign = horizontal;
    text_->verticalAlign = vertical;
    text_->revision = newDrawingRevision();
}

void Label::setBreaksInsideWords(bool breaks) {
    TextStyle style = text_->style;
    style.breaksInsideWords = breaks;
    text_->setStyle(style);
}

Size Label::contentSize() const {
    text_->currentLines();
    return text_->size;
}

int Label::lineCount() const { return static_cast<int>(text_->currentLines().size()); }
float Label::lineHeight() const { return text_->style.lineHeight(); }
float Label::caretPosition(std::size_t byteOffset) const {
    return engine::caretPosition(string(), text_->style, byteOffset);
}

// Returns the higher of two revision numbers: that of the text, and that of the glyph atlas, which all labels share.
std::uint64_t Label::drawingRevision() const { return std::max(text_->revision, glyphAtlas().revision()); }

void Label::draw(Canvas& canvas) const {
    const Color color = text_->color * canvas.tint();
    // An invisible label returns before the layout, which saves that work until the label is shown
    // or measured.
    if (color.a == 0) return;
    const std::vector<TextLine>& lines = text_->currentLines();
    const Size free = {text_->size.width, text_->size.height - text_->height()};
    // Turns the order of the enumerators into a share of the free space: 0 for left or top, 0.5
    // for center, 1 for right or bottom.
    const auto share = [](auto align) { return static_cast<float>(align) / 2; };
    // With y pointing up, the text starts at the top edge minus its share of the free height. Two
    // lines of 30 in a height of 100 leave 40, so centered text starts at 80, and the first
    // baseline lies below that.
    float baseline = text_->size.height - free.height * share(text_->verticalAlign) -
                     text_->style.size * text_->style.typeface->baseline;
    LetterBatch letters(canvas, color, fontSize());
    for (const TextLine& line : lines) {
        // A line wider than the label gives a negative difference: a centered line of 120 in a
        // width of 100 starts at -10 and sticks out equally on both sides.
        const Vec2 start{(free.width - line.width) * share(text_->horizontalAlign), baseline};
        for (const PlacedGlyph& glyph : line.glyphs) letters.add(glyph, start + glyph.position);
        baseline -= lineHeight();
    }
}

}  // namespace engine
