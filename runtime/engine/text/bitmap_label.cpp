/*
 * Draws a line of text by copying a part of the font's picture for each character. The constructor
 * fills the letter table, from which setString gets the width and draw gets the positions. Both
 * skip characters that have no entry.
 */
#include "engine/text/bitmap_label.h"

#include <sstream>

#include "engine/device/file_names.h"
#include "engine/device/files.h"
#include "engine/drawing/canvas.h"
#include "engine/pictures/texture_cache.h"

namespace engine {

BitmapLabel::BitmapLabel(std::string_view fontFile, std::string text) {
    setAnchor({0.5f, 0.5f});
    std::istringstream font(readFile(fontFile));
    std::string picture;
    font >> picture >> lineHeight_;
    texture_ = loadTexture(picture.empty() ? std::string(fontFile) : siblingPath(fontFile, picture));
    char character;
    Letter letter;
    // Stops at the first incomplete entry. `>>` skips white space, so a space cannot have an entry
    // and takes up no width.
    while (font >> character >> letter.textureRect.x >> letter.textureRect.y >> letter.textureRect.width >>
           letter.textureRect.height >> letter.advanceWidth) {
        letters_[character] = letter;
    }
    // Comes last, because the size depends on the letter table and the line height.
    setString(std::move(text));
}

void BitmapLabel::setString(std::string text) {
    text_ = std::move(text);
    float width = 0;
    for (const char character : text_) {
        if (const auto letter = letters_.find(character); letter != letters_.end())
            width += letter->second.advanceWidth;
    }
    setContentSize({width, lineHeight_});
}

void BitmapLabel::draw(Canvas& canvas) const {
    if (!texture_) return;
    float x = 0;
    for (const char character : text_) {
        const auto found = letters_.find(character);
        if (found == letters_.end()) continue;
        // With an advance of 10 and a width of 14, the letter begins 2 to the left of x.
        const auto& [part, advance] = found->second;
        // Centers the letter on its advance, so that a wider letter extends to both sides.
        const Rect target(x + (advance - part.width) / 2, lineHeight_ - part.height, part.width, part.height);
        canvas.drawPicture(*texture_, target, part, canvas.tint());
        x += advance;
    }
}

}  // namespace engine
