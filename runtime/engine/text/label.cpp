#include "engine/text/label.h"

#include <algorithm>
#include <cmath>

#include "engine/device/files.h"
#include "engine/drawing/canvas.h"
#include "engine/text/glyph_atlas.h"
#include "engine/text/text_layout.h"

namespace engine {

struct Label::Text {
    std::string string;
    TextStyle style;
    std::string fontFile;
    std::string systemFont;
    bool usesSystemFont = true;
    Color color;
    Size box;
    float maxLineWidth = 0;
    Align across = Align::Left;
    VerticalAlign up = VerticalAlign::Top;

    // Computed on demand by currentLines().
    mutable std::vector<TextLine> lines;
    mutable Size size;

    std::uint64_t look = newLook();

    void changed() {
        lines.clear();
        look = newLook();
    }
    void changeStyle(const TextStyle& wanted) {
        if (style == wanted) return;
        style = wanted;
        changed();
    }
    const std::vector<TextLine>& laidOut() const {
        if (lines.empty()) {
            lines = layOut(string, style);
            size = box;
            if (size.width == 0) {
                for (const TextLine& line : lines) size.width = std::max(size.width, line.width);
            }
            if (size.height == 0) size.height = height();
        }
        return lines;
    }
    float height() const { return static_cast<float>(lines.size()) * style.lineHeight(); }

    void setFont(const Typeface& typeface, float size) {
        TextStyle wanted = style;
        wanted.typeface = &typeface;
        // Size 0 is not valid, and the glyph positions of extremely large letters would overflow.
        wanted.size = std::clamp(size, 1.0f, 2000.0f);
        changeStyle(wanted);
    }
    void setSystemFont(float size) {
        usesSystemFont = true;
        const std::string& name = systemFont.empty() ? fontFile : systemFont;
        const Typeface* file = fullPath(name).empty() ? nullptr : typefaceOfFile(name);
        setFont(file ? *file : typefaceOfFamily(name), size);
    }

    void breakLines() {
        TextStyle wanted = style;
        const auto isNarrower = [](float a, float b) { return a > 0 && (b <= 0 || a < b); };
        wanted.lineWidth = isNarrower(maxLineWidth, box.width) ? maxLineWidth : box.width;
        changeStyle(wanted);
    }
};

namespace {

// The largest size of a letter picture, in window pixels. Larger letters are drawn by stretching such a picture.
constexpr float kLargestLetter = 400;

// Finds the positions of letters in the window. In upright labels, letters begin at quarters of a pixel and baselines
// lie on whole pixels, which makes the text crisp.
class Pen {
public:
    Pen(const Canvas& canvas, float fontSize) : toWorld_(canvas.toWorld()), pixels_(canvas.pixelsPerPoint()) {
        const float own = std::sqrt(std::abs(toWorld_.a * toWorld_.d - toWorld_.b * toWorld_.c));
        // Rounds the scale, because otherwise a growing label would need new pictures of its letters in each frame.
        const float steps = std::max(std::round(own * 20), 1.0f);
        scale_ = std::min(pixels_ * steps / 20, kLargestLetter / fontSize);
        const auto isOwn = [&](float factor) { return std::abs(factor * pixels_ - scale_) < 0.0001f * scale_; };
        fitsPixels_ = toWorld_.b == 0 && toWorld_.c == 0 && isOwn(toWorld_.a) && isOwn(toWorld_.d);
    }

    float scale() const { return scale_; }

    struct Start {
        Vec2 point;
        int quarter;
    };
    Start startNear(Vec2 point) const {
        if (!fitsPixels_) return {point, 0};
        const Vec2 pixel = toWorld_(point) * pixels_;
        const float quarters = std::round(pixel.x * 4);
        const float whole = std::floor(quarters / 4);
        const Vec2 start{whole, std::round(pixel.y)};
        return {point + (start - pixel) * (1 / scale_), static_cast<int>(quarters - whole * 4)};
    }

private:
    Transform toWorld_;
    float pixels_;
    float scale_ = 1;
    bool fitsPixels_ = false;
};

// Collects letters that are in the same texture, so that a label usually needs only one draw call.
class Letters {
public:
    Letters(Canvas& canvas, Color color, float fontSize)
        : canvas_(canvas),
          vertices_(canvas.freshVertices()),
          color_(color),
          fontScale_(fontSize / kLayoutSize),
          pen_(canvas, fontSize) {}
    ~Letters() { flush(); }

    void add(const PlacedGlyph& glyph, Vec2 place) {
        const Pen::Start start = pen_.startNear(place);
        const GlyphPicture& picture =
            glyphAtlas().picture(glyph.font, glyph.glyph, pen_.scale() * fontScale_, start.quarter);
        if (!picture.texture) return;
        if (picture.texture != texture_) flush();
        texture_ = picture.texture;
        const float points = 1 / pen_.scale();
        const Color color = picture.isColored ? colors::white.withAlpha(color_.a) : color_;
        const Rect target(start.point + picture.corner * points, picture.part.size() * points);
        const auto corners = quad(target, picture.part, color);
        vertices_.insert(vertices_.end(), corners.begin(), corners.end());
    }

private:
    void flush() {
        if (!vertices_.empty()) canvas_.triangles(texture_, vertices_);
        vertices_.clear();
    }

    Canvas& canvas_;
    std::vector<Vertex>& vertices_;
    Color color_;
    float fontScale_;
    Pen pen_;
    const Texture* texture_ = nullptr;
};

}  // namespace

Label::Label(std::string text, const std::string& fontFile, float fontSize) : text_(std::make_unique<Text>()) {
    setAnchor({0.5f, 0.5f});
    text_->string = std::move(text);
    if (fontFile.empty() || !setFont(fontFile, fontSize)) text_->setSystemFont(fontSize);
}

Label::~Label() = default;

void Label::setString(const std::string& text) {
    if (text == text_->string) return;
    text_->string = text;
    text_->changed();
}

const std::string& Label::string() const { return text_->string; }

bool Label::setFont(const std::string& file, float size) {
    const Typeface* typeface = typefaceOfFile(file);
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
    text_->look = newLook();
}

void Label::setBox(Size box) {
    if (box == text_->box) return;
    text_->box = box;
    text_->changed();
    text_->breakLines();
}

void Label::setMaxLineWidth(float width) {
    text_->maxLineWidth = width;
    text_->breakLines();
}

void Label::setCutOff(float width) {
    TextStyle style = text_->style;
    style.cutOff = width;
    text_->changeStyle(style);
}

void Label::setAlignment(Align across, VerticalAlign up) {
    text_->across = across;
    text_->up = up;
    text_->look = newLook();
}

void Label::setBreaksInsideWords(bool breaks) {
    TextStyle style = text_->style;
    style.breaksInsideWords = breaks;
    text_->changeStyle(style);
}

Size Label::contentSize() const {
    text_->laidOut();
    return text_->size;
}

int Label::lineCount() const { return static_cast<int>(text_->laidOut().size()); }
float Label::lineHeight() const { return text_->style.lineHeight(); }
float Label::caretPosition(std::size_t byte) const { return engine::caretPosition(string(), text_->style, byte); }

// Returns the higher of two revision numbers: that of the text, and that of the pictures of its letters.
std::uint64_t Label::look() const { return std::max(text_->look, glyphAtlas().look()); }

void Label::draw(Canvas& canvas) const {
    const Color color = text_->color * canvas.tint();
    if (color.a == 0) return;
    const std::vector<TextLine>& lines = text_->laidOut();
    const Size free = {text_->size.width, text_->size.height - text_->height()};
    const auto share = [](auto align) { return static_cast<float>(align) / 2; };
    float baseline =
        text_->size.height - free.height * share(text_->up) - text_->style.size * text_->style.typeface->baseline;
    Letters letters(canvas, color, fontSize());
    for (const TextLine& line : lines) {
        const Vec2 start{(free.width - line.width) * share(text_->across), baseline};
        for (const PlacedGlyph& glyph : line.glyphs) letters.add(glyph, start + glyph.place);
        baseline -= lineHeight();
    }
}

}  // namespace engine
