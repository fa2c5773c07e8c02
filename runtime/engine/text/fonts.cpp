#include "engine/text/fonts.h"

#include <hb-ot.h>
#include <pango/pangocairo.h>
#include <pango/pangofc-fontmap.h>

#include <map>
#include <vector>

#include "engine/device/files.h"
#include "engine/device/missing_files.h"

namespace engine {
namespace {

// The installed fonts that are tried after the requested family, if there is one. If none of them contains a letter,
// Pango uses any installed font.
constexpr char kFallbackFonts[] =
    "DejaVu Sans,WenQuanYi Micro Hei,Lohit Devanagari,Lohit Bengali,Lohit Tamil,Lohit Telugu,Lohit Kannada,"
    "Lohit Malayalam,Lohit Gujarati,Lohit Gurmukhi,Lohit Odia";

struct FontLibrary {
    FontLibrary() {
        context = pango_font_map_create_context(createFontMap());
        cairo_font_options_t* options = cairo_font_options_create();
        cairo_font_options_set_antialias(options, CAIRO_ANTIALIAS_GRAY);
        cairo_font_options_set_hint_style(options, CAIRO_HINT_STYLE_NONE);
        cairo_font_options_set_hint_metrics(options, CAIRO_HINT_METRICS_OFF);
        pango_cairo_context_set_font_options(context, options);
        cairo_font_options_destroy(options);
        pango_context_set_round_glyph_positions(context, false);
    }

    // Creates a new font map, and keeps the previous maps unchanged. Adding a font file to an existing map would clear
    // its tables, while a thread of Pango may still be using them without a lock.
    PangoFontMap* createFontMap() {
        PangoFontMap* map = maps.emplace_back(pango_cairo_font_map_new_for_font_type(CAIRO_FONT_TYPE_FT));
        pango_cairo_font_map_set_resolution(PANGO_CAIRO_FONT_MAP(map), 72);
        pango_fc_font_map_set_config(PANGO_FC_FONT_MAP(map), config);
        return map;
    }

    const Typeface& add(std::map<std::string, Typeface>& faces, const std::string& key,
                        PangoFontDescription* description, const std::string& family) {
        const std::string families = family.empty() ? kFallbackFonts : family + "," + kFallbackFonts;
        pango_font_description_set_family(description, families.c_str());
        pango_font_description_set_absolute_size(description, kLayoutFontSize * PANGO_SCALE);
        return faces.emplace(key, makeTypeface(description)).first->second;
    }

    // Uses the line height of the font, and centers its capitals in the line.
    Typeface makeTypeface(PangoFontDescription* description) const {
        PangoFont* font = pango_context_load_font(context, description);
        PangoFontMetrics* metrics = pango_font_get_metrics(font, nullptr);
        const int height = pango_font_metrics_get_height(metrics);
        pango_font_metrics_unref(metrics);
        hb_position_t capitals = 0;
        hb_ot_metrics_get_position_with_fallback(pango_font_get_hb_font(font), HB_OT_METRICS_TAG_CAP_HEIGHT, &capitals);
        g_object_unref(font);
        const auto ems = [](int units) { return static_cast<float>(units) / (kLayoutFontSize * PANGO_SCALE); };
        return {description, ems(height), ems(height + capitals) / 2};
    }

    // Gives the font file a unique family name, so that Pango does not use an installed font with the same name.
    std::string assignUniqueFamily(FcPattern& font) {
        const std::string family = "font file " + std::to_string(fileTypefaces.size() + 1);
        FcPatternDel(&font, FC_FAMILY);
        FcPatternAddString(&font, FC_FAMILY, reinterpret_cast<const FcChar8*>(family.c_str()));
        pango_context_set_font_map(context, createFontMap());
        return family;
    }

    FcConfig* config = FcInitLoadConfigAndFonts();
    std::vector<PangoFontMap*> maps;
    PangoContext* context = nullptr;
    std::map<std::string, Typeface> fileTypefaces;
    std::map<std::string, Typeface> familyTypefaces;
};

FontLibrary& fontLibrary() {
    // Never destroyed, because labels may still exist when the program ends.
    static FontLibrary& only = *new FontLibrary;
    return only;
}

}  // namespace

const Typeface* typefaceFromFile(const std::string& file) {
    FontLibrary& fonts = fontLibrary();
    const std::string path = fullPath(file);
    if (const auto known = fonts.fileTypefaces.find(path); known != fonts.fileTypefaces.end()) return &known->second;
    const auto countFiles = [&] {
        const FcFontSet* files = FcConfigGetFonts(fonts.config, FcSetApplication);
        return files ? files->nfont : 0;
    };
    const int before = countFiles();
    if (path.empty() || !FcConfigAppFontAddFile(fonts.config, reinterpret_cast<const FcChar8*>(path.c_str())) ||
        countFiles() == before) {
        if (!file.starts_with('/')) reportMissingFile(file);
        return nullptr;
    }
    FcPattern* font = FcConfigGetFonts(fonts.config, FcSetApplication)->fonts[before];
    PangoFontDescription* description = pango_fc_font_description_from_pattern(font, false);
    return &fonts.add(fonts.fileTypefaces, path, description, fonts.assignUniqueFamily(*font));
}

const Typeface& typefaceFromFamily(const std::string& family) {
    FontLibrary& fonts = fontLibrary();
    if (const auto known = fonts.familyTypefaces.find(family); known != fonts.familyTypefaces.end())
        return known->second;
    return fonts.add(fonts.familyTypefaces, family, pango_font_description_new(), family);
}

PangoContext& pangoContext() { return *fontLibrary().context; }

}  // namespace engine
