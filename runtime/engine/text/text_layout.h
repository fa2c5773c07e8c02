#pragma once

#include <pango/pango.h>

#include <string>
#include <vector>

#include "engine/core/geometry.h"
#include "engine/text/fonts.h"

// Breaks a text into lines and places its letters, in design points. Main thread only.
namespace engine {

struct TextStyle {
    const Typeface* typeface = nullptr;
    float size = 0;             // the height of the em, in points
    float maxLineWidth = 0;     // 0 = a single line, which shows line breaks as spaces
    float truncationWidth = 0;  // a longer single line ends with an ellipsis; 0 = no limit
    bool breaksInsideWords = false;

    float lineHeight() const { return size * typeface->lineHeight; }
    friend bool operator==(const TextStyle&, const TextStyle&) = default;
};

struct PlacedGlyph {
    PangoFont* font;  // in the size kLayoutFontSize; never destroyed
    PangoGlyph glyph;
    Vec2 position;  // relative to the start of the baseline, with y pointing up
};

struct TextLine {
    float width = 0;
    std::vector<PlacedGlyph> glyphs;
};

// Returns at least one line, even for an empty text. Cuts off texts that are too long for any screen.
std::vector<TextLine> layOutText(const std::string& text, const TextStyle& style);

// Replaces invalid UTF-8 with U+FFFD.
std::string toValidUtf8(const std::string& text);

// Returns the position of a caret before the byte `byteOffset`, in points from the start of the text. For edit boxes,
// whose text is valid UTF-8 in a single line.
float caretPosition(const std::string& text, const TextStyle& style, std::size_t byteOffset);

// Returns the byte offsets at which a caret can be placed, from 0 to the size of the text.
std::vector<std::size_t> caretOffsets(const std::string& text);

}  // namespace engine
