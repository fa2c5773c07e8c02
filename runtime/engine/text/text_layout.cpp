/*
 * Turns text into lines of positioned glyphs with Pango. The text is first shortened, repaired and
 * stripped of control characters, then given to a single PangoLayout that all calls share, and the
 * resulting lines are copied into glyph positions in points. Pango measures in its own units in
 * size kLayoutFontSize, and one factor converts these for each style. Results must be read from
 * the layout before the next text is prepared.
 */
#include "engine/text/text_layout.h"

#include <algorithm>
#include <cmath>
#include <unordered_set>

namespace engine {
namespace {

// Longer texts are cut off, because no screen has room for them and their layout would take too long.
constexpr int kMaxCharacters = 1000;
// Characters above U+FFFF are mostly emoji. Pango decodes the picture of an emoji to measure it, which is slow. So each
// of these characters counts as several.
constexpr int kCharactersPerEmoji = 8;
// Counts only the line breaks in the text. Wrapping can still produce more lines.
constexpr int kMaxLines = 100;

// Must not be 0, because prepareLayout() divides by it. In half the layout size, one unit is 0.5 /
// 1024 points.
float pointsPerUnit(const TextStyle& style) { return style.size / kLayoutFontSize / PANGO_SCALE; }

PangoLayout* newLayout() {
    PangoLayout* layout = pango_layout_new(&pangoContext());
    PangoAttrList* attributes = pango_attr_list_new();
    // Keeps Pango from adding hyphens where it breaks a word. The list takes ownership of each
    // attribute, so only the list itself is released below.
    pango_attr_list_insert(attributes, pango_attr_insert_hyphens_new(false));
    // Disables ligatures, because the game's fonts join t and i, which makes "question" hard to read.
    pango_attr_list_insert(attributes, pango_attr_font_features_new("liga=0"));
    pango_layout_set_attributes(layout, attributes);
    pango_attr_list_unref(attributes);
    return layout;
}

PangoLayout& prepareLayout(const std::string& text, const TextStyle& style) {
    // Created once and never freed. Each call replaces the font, width and text, but the
    // attributes stay.
    static PangoLayout& layout = *newLayout();
    pango_layout_set_font_description(&layout, style.typeface->description);
    const bool isCutOff = style.maxLineWidth <= 0 && style.truncationWidth > 0;
    pango_layout_set_ellipsize(&layout, isCutOff ? PANGO_ELLIPSIZE_END : PANGO_ELLIPSIZE_NONE);
    // Rounds up, so that a line which exactly fits its width is not wrapped because of a lost
    // fraction of a unit.
    const float width = std::ceil((isCutOff ? style.truncationWidth : style.maxLineWidth) / pointsPerUnit(style));
    // -1 means no limit. Very large widths also count as unlimited, which keeps the value within
    // the range of int.
    pango_layout_set_width(&layout, width > 0 && width < PANGO_SCALE * 1e6f ? static_cast<int>(width) : -1);
    pango_layout_set_wrap(&layout, style.breaksInsideWords ? PANGO_WRAP_WORD_CHAR : PANGO_WRAP_WORD);
    pango_layout_set_text(&layout, text.c_str(), static_cast<int>(text.size()));
    return layout;
}

std::string truncateText(const std::string& text) {
    int characters = 0;
    const auto end = std::ranges::find_if(text, [&](unsigned char byte) {
        const bool beginsCharacter = (byte & 0xC0) != 0x80;
        // Counts only first bytes, so the cut never splits a character. 125 emoji count as 1000
        // and stay; the next character is cut off.
        if (beginsCharacter) characters += byte < 0xF0 ? 1 : kCharactersPerEmoji;
        return characters > kMaxCharacters;
    });
    return {text.begin(), end};
}

void replaceAll(std::string& text, std::string_view oldText, std::string_view newText) {
    // Continues behind the inserted text, so a replacement that contains `oldText` is not replaced
    // again. `oldText` must not be empty, or the loop would not end.
    for (auto at = text.find(oldText); at != text.npos; at = text.find(oldText, at + newText.size())) {
        text.replace(at, oldText.size(), newText);
    }
}

// Returns the text that is laid out: valid UTF-8, limited in length, and without characters below U+0020 other than
// tabs and line breaks.
std::string textForLayout(const std::string& text, const TextStyle& style) {
    std::string shown = toValidUtf8(truncateText(text));
    // This also removes carriage returns, so a Windows line break becomes a single "\n".
    std::erase_if(shown, [](unsigned char byte) { return byte < ' ' && byte != '\n' && byte != '\t'; });
    for (const char* lineBreak : {"\u2028", "\u2029"}) replaceAll(shown, lineBreak, "\n");
    // Must come after the separators have become "\n", so that a single line shows them as spaces
    // too.
    if (style.maxLineWidth <= 0) std::ranges::replace(shown, '\n', ' ');
    int lines = 0;
    const auto end = std::ranges::find_if(shown, [&](char byte) { return byte == '\n' && ++lines == kMaxLines; });
    shown.erase(end, shown.end());
    return shown;
}

// Takes one reference per font and never releases it. Placed glyphs and the keys of the glyph
// atlas hold plain pointers, which must stay valid and must not come to mean another font.
void keepAlive(PangoFont* font) {
    static auto& kept = *new std::unordered_set<PangoFont*>;
    if (kept.insert(font).second) g_object_ref(font);
}

TextLine placeGlyphs(const PangoLayoutLine& line, float unit) {
    TextLine placed;
    // Stays in whole Pango units across all runs, so rounding errors do not add up along the line.
    int x = 0;
    for (const GSList* item = line.runs; item; item = item->next) {
        const auto& run = *static_cast<const PangoGlyphItem*>(item->data);
        PangoFont* font = run.item->analysis.font;
        keepAlive(font);
        for (int i = 0; i < run.glyphs->num_glyphs; ++i) {
            const PangoGlyphInfo& glyph = run.glyphs->glyphs[i];
            const PangoGlyphGeometry& where = glyph.geometry;
            if (glyph.glyph != PANGO_GLYPH_EMPTY) {
                // Offsets shift only this glyph, not the ones after it. Pango's y axis points
                // down, hence the minus sign.
                placed.glyphs.push_back({font, glyph.glyph, Vec2{(x + where.x_offset) * unit, -where.y_offset * unit}});
            }
            x += where.width;
        }
    }
    placed.width = x * unit;
    return placed;
}

}  // namespace

std::string toValidUtf8(const std::string& text) {
    // Null bytes count as invalid here and are replaced too, so the result can be copied as a C
    // string.
    if (g_utf8_validate_len(text.data(), text.size(), nullptr)) return text;
    char* valid = g_utf8_make_valid(text.data(), static_cast<gssize>(text.size()));
    std::string copy = valid;
    g_free(valid);
    return copy;
}

std::vector<TextLine> layOutText(const std::string& text, const TextStyle& style) {
    PangoLayout& layout = prepareLayout(textForLayout(text, style), style);
    std::vector<TextLine> lines;
    for (const GSList* line = pango_layout_get_lines_readonly(&layout); line; line = line->next) {
        lines.push_back(placeGlyphs(*static_cast<const PangoLayoutLine*>(line->data), pointsPerUnit(style)));
    }
    return lines;
}

float caretPosition(const std::string& text, const TextStyle& style, std::size_t byteOffset) {
    // Does not use textForLayout(), because removed or replaced bytes would shift the offsets. An
    // offset behind the cut gives the end of the shortened text.
    const std::string shown = truncateText(text);
    const int index = static_cast<int>(std::min(byteOffset, shown.size()));
    PangoRectangle caret;
    pango_layout_get_cursor_pos(&prepareLayout(shown, style), index, &caret, nullptr);
    return caret.x * pointsPerUnit(style);
}

std::vector<std::size_t> caretOffsets(const std::string& text) {
    // Pango describes the position before each character and the one at the end, hence one more
    // entry than characters.
    std::vector<PangoLogAttr> characters(g_utf8_strlen(text.data(), static_cast<gssize>(text.size())) + 1);
    pango_get_log_attrs(text.data(), static_cast<int>(text.size()), -1, pango_language_get_default(), characters.data(),
                        static_cast<int>(characters.size()));
    std::vector<std::size_t> stops;
    const char* place = text.data();
    for (const PangoLogAttr& character : characters) {
        // Skips positions inside a combined character: "e" with a separate two-byte accent gives
        // the stops 0 and 3, but not 1.
        if (character.is_cursor_position) stops.push_back(place - text.data());
        if (place < text.data() + text.size()) place = g_utf8_next_char(place);
    }
    return stops;
}

}  // namespace engine
