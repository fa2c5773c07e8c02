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
    float size = 0;       // of the em
    float lineWidth = 0;  // 0 = a single line, in which line breaks are blanks
    float cutOff = 0;     // a single line that is longer ends in dots; 0 = never
    bool breaksInsideWords = false;

    float lineHeight() const { return size * typeface->lineHeight; }
    friend bool operator==(const TextStyle&, const TextStyle&) = default;
};

struct PlacedGlyph {
    PangoFont* font;  // in kLayoutSize; kept for the whole run
    PangoGlyph glyph;
    Vec2 place;  // from the start of the line on its baseline, y up
};

struct TextLine {
    float width = 0;
    std::vector<PlacedGlyph> glyphs;
};

// At least one line, also of an empty text. What no screen has room for is left out.
std::vector<TextLine> layOut(const std::string& text, const TextStyle& style);

// What is no UTF-8 in it becomes U+FFFD.
std::string validText(const std::string& text);

// For texts to be typed into, which are valid and of one line. How far from the start the caret stands when it
// is about to write at this byte:
float caretPosition(const std::string& text, const TextStyle& style, std::size_t byte);

// The bytes where it can stand, from 0 to the text's size.
std::vector<std::size_t> caretStops(const std::string& text);

}  // namespace engine
