#include "engine/text/text_layout.h"

#include <cmath>
#include <unordered_set>

namespace engine {
namespace {

constexpr float kUnits = PANGO_SCALE;

PangoLayout* newLayout() {
    PangoLayout* layout = pango_layout_new(&textContext());
    PangoAttrList* attributes = pango_attr_list_new();
    pango_attr_list_insert(attributes, pango_attr_insert_hyphens_new(false));
    // The shipped fonts join t and i, and "question" is hard to read then.
    pango_attr_list_insert(attributes, pango_attr_font_features_new("liga=0"));
    pango_layout_set_attributes(layout, attributes);
    pango_attr_list_unref(attributes);
    return layout;
}

PangoLayout& layoutOf(const std::string& text, const TextStyle& style) {
    static PangoLayout& layout = *newLayout();
    PangoFontDescription* font = pango_font_description_copy_static(style.typeface->description);
    pango_font_description_set_absolute_size(font, style.size * kUnits);
    pango_layout_set_font_description(&layout, font);
    pango_font_description_free(font);
    const bool wraps = style.lineWidth > 0 && style.lineWidth < 100000;
    pango_layout_set_width(&layout, wraps ? static_cast<int>(std::ceil(style.lineWidth * kUnits)) : -1);
    pango_layout_set_wrap(&layout, style.breaksInsideWords ? PANGO_WRAP_WORD_CHAR : PANGO_WRAP_WORD);
    pango_layout_set_text(&layout, text.c_str(), static_cast<int>(text.size()));
    return layout;
}

// Without carriage returns and other marks that are no letters: they are neither drawn nor a break.
std::string shownText(const std::string& text) {
    std::string shown = validText(text);
    std::erase_if(shown, [](unsigned char byte) { return byte < ' ' && byte != '\n' && byte != '\t'; });
    return shown;
}

void keepForTheWholeRun(PangoFont* font) {
    static auto& kept = *new std::unordered_set<PangoFont*>;
    if (kept.insert(font).second) g_object_ref(font);
}

TextLine placeGlyphs(const PangoLayoutLine& line) {
    TextLine placed;
    int x = 0;
    for (const GSList* item = line.runs; item; item = item->next) {
        const auto& run = *static_cast<const PangoGlyphItem*>(item->data);
        PangoFont* font = run.item->analysis.font;
        keepForTheWholeRun(font);
        for (int i = 0; i < run.glyphs->num_glyphs; ++i) {
            const PangoGlyphInfo& glyph = run.glyphs->glyphs[i];
            const PangoGlyphGeometry& where = glyph.geometry;
            if (glyph.glyph != PANGO_GLYPH_EMPTY) {
                placed.glyphs.push_back(
                    {font, glyph.glyph, Vec2{(x + where.x_offset) / kUnits, -where.y_offset / kUnits}});
            }
            x += where.width;
        }
    }
    placed.width = x / kUnits;
    return placed;
}

}  // namespace

std::string validText(const std::string& text) {
    if (g_utf8_validate_len(text.data(), text.size(), nullptr)) return text;
    char* valid = g_utf8_make_valid(text.data(), static_cast<gssize>(text.size()));
    std::string copy = valid;
    g_free(valid);
    return copy;
}

std::vector<TextLine> layOut(const std::string& text, const TextStyle& style) {
    PangoLayout& layout = layoutOf(shownText(text), style);
    std::vector<TextLine> lines;
    for (const GSList* line = pango_layout_get_lines_readonly(&layout); line; line = line->next) {
        lines.push_back(placeGlyphs(*static_cast<const PangoLayoutLine*>(line->data)));
    }
    return lines;
}

float caretPosition(const std::string& text, const TextStyle& style, std::size_t byte) {
    PangoRectangle caret;
    pango_layout_get_cursor_pos(&layoutOf(text, style), static_cast<int>(byte), &caret, nullptr);
    return caret.x / kUnits;
}

std::vector<std::size_t> caretStops(const std::string& text) {
    std::vector<PangoLogAttr> characters(g_utf8_strlen(text.data(), static_cast<gssize>(text.size())) + 1);
    pango_get_log_attrs(text.data(), static_cast<int>(text.size()), -1, pango_language_get_default(), characters.data(),
                        static_cast<int>(characters.size()));
    std::vector<std::size_t> stops;
    const char* place = text.data();
    for (const PangoLogAttr& character : characters) {
        if (character.is_cursor_position) stops.push_back(place - text.data());
        if (place < text.data() + text.size()) place = g_utf8_next_char(place);
    }
    return stops;
}

}  // namespace engine
