#pragma once

#include <pango/pango.h>

#include <unordered_map>
#include <vector>

#include "engine/pictures/texture.h"

// Keeps the pictures of letters in textures that all labels share. Each size of a letter has its own picture, because
// scaled pictures look blurred. A letter can begin at any quarter of a pixel, and each of these four offsets also has
// its own picture. Main thread only.
namespace engine {

struct GlyphPicture {
    const Texture* texture = nullptr;  // null if there is nothing to draw
    Rect textureRect;
    Vec2 offset;  // lower left corner, relative to the position of the glyph, in pixels of the picture
    bool isColored = false;
};

class GlyphAtlas {
public:
    void beginFrame() { newLetterCount_ = 0; }
    // Returns the picture of a glyph, and draws it if it is new. `scale` is in pixels of the picture per point of a
    // text in the size kLayoutFontSize. The picture stays valid until the next call, and its texture until the end of
    // the current frame. If a frame contains very many new letters, some of them are blank until a later frame.
    const GlyphPicture& picture(PangoFont* font, PangoGlyph glyph, float scale, int offsetInQuarterPixels);
    // Returns a number that changes when labels must be drawn again, because pictures have been removed or letters were
    // left blank.
    std::uint64_t revision() const { return revision_; }

private:
    struct GlyphKey {
        PangoFont* font;
        PangoGlyph glyph;
        float scale;
        int offsetInQuarterPixels;
        friend bool operator==(const GlyphKey&, const GlyphKey&) = default;
    };
    struct GlyphKeyHash {
        std::size_t operator()(const GlyphKey& key) const;
    };
    // A row of pictures of about the same height.
    struct AtlasRow {
        std::size_t pageIndex;
        int y;
        int height;
        int usedWidth = 0;
    };

    GlyphPicture rasterizeGlyph(const GlyphKey& key);
    AtlasRow& findOrAddRow(int width, int height);
    void discardAllPages();

    std::unordered_map<GlyphKey, GlyphPicture, GlyphKeyHash> glyphPictures_;
    std::vector<Ref<Texture>> pages_;
    std::vector<AtlasRow> rows_;
    int usedHeight_ = 0;  // of the last page
    // Pages that have been replaced, but may still be needed for the current frame.
    std::vector<Ref<Texture>> discardedPages_;
    unsigned discardedInStep_ = 0;
    int newLetterCount_ = 0;  // in this frame
    std::uint64_t revision_ = 0;
};

GlyphAtlas& glyphAtlas();

}  // namespace engine
