#pragma once

#include <pango/pango.h>

#include <string>

// The typefaces of labels: font files by their path, installed fonts by family. Letters that one lacks come
// from the installed fonts, always in the same order, so that a text looks alike on every machine. Each is
// kept for the whole run. Main thread only.
namespace engine {

// In points. All texts are laid out in this size, and then scaled: each size of a font costs the libraries
// milliseconds, and half a megabyte for the whole run.
inline constexpr float kLayoutSize = 32;

struct Typeface {
    const PangoFontDescription* description;  // in that size
    // In ems: of a line, and from its top down to where the letters stand.
    float lineHeight;
    float baseline;
};

// Null when the file is missing or no font.
const Typeface* typefaceOfFile(const std::string& file);
// The default sans serif when there is no such family, or for an empty name.
const Typeface& typefaceOfFamily(const std::string& family);
const Typeface& slanted(const Typeface& upright);

// Lays texts out in design points, without rounding to any window's pixels.
PangoContext& textContext();

}  // namespace engine
