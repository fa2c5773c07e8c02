#pragma once

#include <pango/pango.h>

#include <string>

// The typefaces of labels: font files by path, and installed fonts by family name. Letters that are missing in a
// typeface come from a fixed list of installed fonts if possible, so that most texts look the same on every machine.
// Typefaces stay in memory until the program ends. Main thread only.
namespace engine {

// The font size, in points, in which every text is laid out before it is scaled. Each further font size would take time
// to load, and memory that is never freed.
inline constexpr float kLayoutFontSize = 32;

struct Typeface {
    const PangoFontDescription* description;  // in the size kLayoutFontSize
    // Both values are in ems. The baseline is measured from the top of the line.
    float lineHeight;
    float baseline;
};

// Returns null if the file is missing or not a font.
const Typeface* typefaceFromFile(const std::string& file);
// Returns a sans serif typeface if the family is not installed or its name is empty.
const Typeface& typefaceFromFamily(const std::string& family);

// Returns the Pango context for all text layouts. It does not round positions to whole pixels.
PangoContext& pangoContext();

}  // namespace engine
