#pragma once

#include <pango/pango.h>

#include <unordered_map>
#include <vector>

#include "engine/pictures/texture.h"

// The pictures of letters, in textures that all labels share. A picture is drawn once for each size in window
// pixels and each quarter of a pixel it may begin at, so that it is shown pixel by pixel. Main thread only.
namespace engine {

struct GlyphPicture {
    const Texture* texture = nullptr;  // null for blanks
    Rect part;
    Vec2 corner;  // its lower left corner as seen from the glyph's place, in window pixels
    bool isColored = false;
};

class GlyphAtlas {
public:
    void beginFrame() { newLetters_ = 0; }
    // `scale` is in window pixels per unit of the font. A picture lives as long as the frame being drawn. When a frame
    // shows very many new letters, some of them are blank until the next.
    const GlyphPicture& picture(PangoFont* font, PangoGlyph glyph, float scale, int quarter);
    // A new one (Node::look) whenever the pictures given so far are dropped, or letters were left blank.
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
    // What a frame in progress may still show.
    std::vector<Ref<Texture>> formerPages_;
    unsigned begunInStep_ = 0;
    int newLetters_ = 0;  // in this frame
    std::uint64_t look_ = 0;
};

GlyphAtlas& glyphAtlas();

}  // namespace engine
