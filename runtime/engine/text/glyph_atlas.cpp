#include "engine/text/glyph_atlas.h"

#include <pango/pangocairo.h>
#include <pango/pangofc-font.h>

#include <algorithm>
#include <cmath>

#include "engine/drawing/cairo_image.h"
#include "engine/scene/director.h"

namespace engine {
namespace {

// A page is a texture with pictures of letters. This is its width and height in pixels. A larger page would take longer
// to create, which could delay the frame.
constexpr int kPageSide = 512;
constexpr std::size_t kMaxPages = 32;

// Limits the time for drawing new letters in one frame. An emoji takes longer than a letter, so it counts as several.
constexpr int kMaxNewLetters = 500;
constexpr int kLettersPerEmoji = 10;

// A box in pixels, relative to the position of a glyph, with y pointing down.
struct Box {
    int left, top, right, bottom;
    int width() const { return right - left; }
    int height() const { return bottom - top; }
};

// Returns the box of a glyph's picture. Adds an empty pixel on each side, so that the letter has smooth edges when the
// label is rotated or scaled.
Box glyphBox(PangoFont* font, PangoGlyph glyph, float scale) {
    PangoRectangle ink;
    pango_font_get_glyph_extents(font, glyph, &ink, nullptr);
    if (ink.width <= 0 || ink.height <= 0) return {};
    const float pixels = scale / PANGO_SCALE;
    return {static_cast<int>(std::floor(ink.x * pixels)) - 1, static_cast<int>(std::floor(ink.y * pixels)) - 1,
            static_cast<int>(std::ceil((ink.x + ink.width) * pixels + 0.75f)) + 1,
            static_cast<int>(std::ceil((ink.y + ink.height) * pixels)) + 1};
}

bool hasOwnColors(PangoFont* font) {
    FcBool colored = false;
    FcPatternGetBool(pango_fc_font_get_pattern(PANGO_FC_FONT(font)), FC_COLOR, 0, &colored);
    return colored;
}

// Draws an empty box for a letter that is missing in all fonts.
void drawMissingGlyph(cairo_t* cairo, PangoFont* font, PangoGlyph glyph) {
    PangoRectangle ink;
    pango_font_get_glyph_extents(font, glyph, &ink, nullptr);
    const auto points = [](int units) { return static_cast<double>(units) / PANGO_SCALE; };
    const double line = points(ink.height) / 12;
    cairo_set_line_width(cairo, line);
    cairo_rectangle(cairo, points(ink.x) + line, points(ink.y) + line / 2, points(ink.width) - 2 * line,
                    points(ink.height) - line);
    cairo_stroke(cairo);
}

void drawGlyph(cairo_t* cairo, PangoFont* font, PangoGlyph glyph) {
    cairo_set_source_rgb(cairo, 1, 1, 1);
    if (glyph & PANGO_GLYPH_UNKNOWN_FLAG) return drawMissingGlyph(cairo, font, glyph);
    cairo_set_scaled_font(cairo, pango_cairo_font_get_scaled_font(PANGO_CAIRO_FONT(font)));
    const cairo_glyph_t single{glyph, 0, 0};
    if (hasOwnColors(font)) return cairo_show_glyphs(cairo, &single, 1);
    // Fills the outline of the letter, so that the letter can begin at a fraction of a pixel.
    cairo_glyph_path(cairo, &single, 1);
    cairo_set_antialias(cairo, CAIRO_ANTIALIAS_BEST);
    cairo_fill(cairo);
}

}  // namespace

std::size_t GlyphAtlas::GlyphKeyHash::operator()(const GlyphKey& key) const {
    std::size_t hash = std::hash<const void*>()(key.font);
    for (const std::size_t part :
         {std::size_t{key.glyph}, std::hash<float>()(key.scale), std::size_t(key.offsetInQuarterPixels)}) {
        hash = (hash ^ part) * 0x9E3779B97F4A7C15u;
        hash ^= hash >> 29;
    }
    return hash;
}

const GlyphPicture& GlyphAtlas::picture(PangoFont* font, PangoGlyph glyph, float scale, int offsetInQuarterPixels) {
    const GlyphKey key{font, glyph, scale, offsetInQuarterPixels};
    if (const auto known = glyphPictures_.find(key); known != glyphPictures_.end()) return known->second;
    if (newLetterCount_ >= kMaxNewLetters) {
        revision_ = newDrawingRevision();
        static const GlyphPicture blank;
        return blank;
    }
    newLetterCount_ += hasOwnColors(font) ? kLettersPerEmoji : 1;
    const GlyphPicture made = rasterizeGlyph(key);
    return glyphPictures_.insert_or_assign(key, made).first->second;
}

GlyphPicture GlyphAtlas::rasterizeGlyph(const GlyphKey& key) {
    const Box box = glyphBox(key.font, key.glyph, key.scale);
    if (box.width() <= 0 || box.width() > kPageSide || box.height() > kPageSide) return {};

    const Image image = drawWithCairo(box.width(), box.height(), [&](cairo_t* cairo) {
        cairo_translate(cairo, static_cast<float>(key.offsetInQuarterPixels) / 4 - box.left, -box.top);
        cairo_scale(cairo, key.scale, key.scale);
        drawGlyph(cairo, key.font, key.glyph);
    });

    AtlasRow& row = findOrAddRow(box.width(), box.height());
    pages_[row.pageIndex]->write(row.usedWidth, row.y, image);
    const Rect part(row.usedWidth, row.y, box.width(), box.height());
    row.usedWidth += box.width();
    return {pages_[row.pageIndex].get(), part, Vec2{static_cast<float>(box.left), static_cast<float>(-box.bottom)},
            hasOwnColors(key.font)};
}

GlyphAtlas::AtlasRow& GlyphAtlas::findOrAddRow(int width, int height) {
    for (AtlasRow& row : rows_) {
        if (row.height >= height && row.height <= height + height / 4 + 2 && row.usedWidth + width <= kPageSide) {
            return row;
        }
    }
    if (pages_.empty() || usedHeight_ + height > kPageSide) {
        if (pages_.size() >= kMaxPages && discardedInStep_ != director().stepNumber()) discardAllPages();
        pages_.push_back(create<Texture>(Image(kPageSide, kPageSide, colors::white.withAlpha(0))));
        usedHeight_ = 0;
    }
    rows_.push_back({pages_.size() - 1, usedHeight_, height});
    usedHeight_ += height;
    return rows_.back();
}

void GlyphAtlas::discardAllPages() {
    discardedInStep_ = director().stepNumber();
    revision_ = newDrawingRevision();
    discardedPages_ = std::exchange(pages_, {});
    rows_.clear();
    glyphPictures_.clear();
}

GlyphAtlas& glyphAtlas() {
    // Never destroyed, because labels may still exist when the program ends.
    static GlyphAtlas& only = *new GlyphAtlas;
    return only;
}

}  // namespace engine
