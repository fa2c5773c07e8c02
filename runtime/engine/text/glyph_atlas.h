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
    const Texture* texture = nullptr;  // null for blank glyphs
    Rect part;
    Vec2 corner;  // lower left corner, relative to the position of the glyph, in window pixels
    bool isColored = false;
};

class GlyphAtlas {
public:
    void beginFrame() { newLetters_ = 0; }
    // Returns the picture of a glyph, and draws it if it is new. `scale` is in window pixels per unit of the font. The
    // picture stays valid until the next call, and its texture until the end of the current frame. If a frame contains
    // very many new letters, some of them are blank until the next frame.
    const GlyphPicture& picture(PangoFont* font, PangoGlyph glyph, float scale, int quarter);
    // Returns a number that changes when labels must be drawn again, because pictures have been removed or letters were
    // left blank.
    std::uint64_t look() const { return look_; }

private:
    struct Key {
        PangoFont* font;
        PangoGlyph glyph;
        float scale;
        int quarter;
        friend bool operator==(const Key&, const Key&) = default;
    };
    struct Hash {
        std::size_t operator()(const Key& key) const;
    };
    // A row of pictures of about the same height.
    struct Shelf {
        std::size_t page;
        int y;
        int height;
        int end = 0;
    };

    GlyphPicture make(const Key& key);
    Shelf& shelfFor(int width, int height);
    void beginAnew();

    std::unordered_map<Key, GlyphPicture, Hash> pictures_;
    std::vector<Ref<Texture>> pages_;
    std::vector<Shelf> shelves_;
    int usedHeight_ = 0;  // of the last page
    // Pages that have been replaced, but may still be needed for the current frame.
    std::vector<Ref<Texture>> formerPages_;
    unsigned begunInStep_ = 0;
    int newLetters_ = 0;  // in this frame
    std::uint64_t look_ = 0;
};

GlyphAtlas& glyphAtlas();

}  // namespace engine
