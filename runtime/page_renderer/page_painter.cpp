/*
 * Gives litehtml its fonts, text measures, style sheets and pictures, and draws what it lays out
 * with cairo. Addresses pass through resolve() and then go to PageFiles, which may still be
 * loading them; until a picture is here, its size is 0 and nothing is drawn for it. Each drawing
 * method opens a Stroke, which applies the clips that set_clip has stacked and restores the
 * context at its end. Fonts travel through litehtml as handles, which create_font allocates and
 * delete_font frees.
 */
#include "page_painter.h"

#include <pango/pangocairo.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>
#include <unordered_map>

#include "engine/device/links.h"
#include "engine/text/text_layout.h"

namespace engine {
namespace {

using litehtml::border_radiuses;
using litehtml::position;

constexpr int kLargestFont = 200;
constexpr double kQuarterTurn = std::numbers::pi / 2;

// What a font handle points to. `widths` is mutable because fontOf gives only const access, while
// text_width still has to add to it.
struct Font {
    TextStyle style;
    int ascent;
    unsigned decoration;
    mutable std::unordered_map<std::string, int>
        widths{};  // of what has been measured: most words of a page come again
};

// The game's own letters, whatever the page would like, so that it looks alike on every machine.
const Typeface& typefaceFor(std::string_view families, int weight, litehtml::font_style style) {
    // The whole list is searched, so "Courier, monospace" matches too. Weight and style are
    // ignored in that case.
    if (families.find("monospace") != std::string_view::npos) return typefaceOfFamily("DejaVu Sans Mono");
    const char* file = weight >= 800   ? "fonts/Lato-Black.ttf"
                       : weight >= 600 ? "fonts/Lato-Bold.ttf"
                                       : "fonts/Lato-Medium.ttf";
    const Typeface* shipped = typefaceOfFile(file);
    const Typeface& upright = shipped ? *shipped : typefaceOfFamily("");
    return style == litehtml::fontStyleItalic ? slanted(upright) : upright;
}

const Font& fontOf(litehtml::uint_ptr handle) { return *reinterpret_cast<const Font*>(handle); }

void setColor(cairo_t* cairo, litehtml::web_color color) {
    cairo_set_source_rgba(cairo, color.red / 255.0, color.green / 255.0, color.blue / 255.0, color.alpha / 255.0);
}

// Letters are always seen, also those whose colour the library cannot read.
void setInk(cairo_t* cairo, litehtml::web_color color) {
    setColor(cairo, color.alpha > 0 ? color : litehtml::web_color(0, 0, 0));
}

// Adds a closed path with rounded corners, clockwise from the bottom right. Only one radius per
// corner is used, so the corners are circular. A radius is at most half of the shorter side: in a
// box of 100 by 20, a radius of 30 becomes 10.
void addBox(cairo_t* cairo, const position& box, const border_radiuses& corners = {}) {
    const double largest = std::max(0, std::min(box.width, box.height)) / 2.0;
    const auto corner = [&](int x, int y, int radius, int quarter) {
        const double r = std::clamp<double>(radius, 0, largest);
        const double inwardsX = quarter == 0 || quarter == 3 ? -r : r;
        const double inwardsY = quarter < 2 ? -r : r;
        cairo_arc(cairo, x + inwardsX, y + inwardsY, r, quarter * kQuarterTurn, (quarter + 1) * kQuarterTurn);
    };
    // Without this, cairo would draw a line from the end of a previous box to this one.
    cairo_new_sub_path(cairo);
    corner(box.right(), box.bottom(), corners.bottom_right_x, 0);
    corner(box.left(), box.bottom(), corners.bottom_left_x, 1);
    corner(box.left(), box.top(), corners.top_left_x, 2);
    corner(box.right(), box.top(), corners.top_right_x, 3);
    cairo_close_path(cairo);
}

// Narrows the present clip, since cairo intersects the two. It also clears the path, so the next
// shape starts afresh.
void clipTo(cairo_t* cairo, const position& box, const border_radiuses& corners = {}) {
    addBox(cairo, box, corners);
    cairo_clip(cairo);
}

void drawPicture(cairo_t* cairo, cairo_surface_t* picture, const litehtml::background_paint& paint) {
    const litehtml::size size = paint.image_size;
    // A scale of 0 would put the cairo context into an error state, and nothing more would be
    // drawn.
    if (size.width <= 0 || size.height <= 0) return;
    // In a direction in which the picture repeats, it covers the whole clip box. In the other
    // direction it covers just one tile.
    position covered = paint.clip_box;
    if (paint.repeat != litehtml::background_repeat_repeat && paint.repeat != litehtml::background_repeat_repeat_x) {
        covered.x = paint.position_x;
        covered.width = size.width;
    }
    if (paint.repeat != litehtml::background_repeat_repeat && paint.repeat != litehtml::background_repeat_repeat_y) {
        covered.y = paint.position_y;
        covered.height = size.height;
    }
    // The clip has to come before the translation and scaling, because `covered` is in pixels of
    // the page.
    clipTo(cairo, covered);
    cairo_translate(cairo, paint.position_x, paint.position_y);
    // The stored picture can have another size than the one wanted: 720 pixels shown at a width of
    // 360 need a scale of 0.5.
    cairo_scale(cairo, 1.0 * size.width / cairo_image_surface_get_width(picture),
                1.0 * size.height / cairo_image_surface_get_height(picture));
    cairo_set_source_surface(cairo, picture, 0, 0);
    const bool repeats = paint.repeat != litehtml::background_repeat_no_repeat;
    if (repeats) cairo_pattern_set_filter(cairo_get_source(cairo), CAIRO_FILTER_BILINEAR);  // a better one takes ages
    // Padding repeats the edge pixels outwards. Otherwise a scaled picture would blend with
    // transparency along its edges.
    cairo_pattern_set_extend(cairo_get_source(cairo), repeats ? CAIRO_EXTEND_REPEAT : CAIRO_EXTEND_PAD);
    cairo_paint(cairo);
}

}  // namespace

// One piece of drawing within the clips that are set; it leaves the context as it found it.
class PagePainter::Stroke {
public:
    // The clips intersect, so drawing is limited to the area that all of them share. The save
    // comes first, so that the destructor's restore also removes them.
    Stroke(Handle context, const std::vector<Box>& clips) : cairo_(reinterpret_cast<cairo_t*>(context)) {
        cairo_save(cairo_);
        for (const Box& clip : clips) clipTo(cairo_, clip.place, clip.corners);
    }
    ~Stroke() { cairo_restore(cairo_); }
    Stroke(const Stroke&) = delete;
    Stroke& operator=(const Stroke&) = delete;

    operator cairo_t*() const { return cairo_; }

private:
    cairo_t* cairo_;
};

std::string inLight(std::string text) {
    constexpr std::string_view kUnknown = "(prefers-color-scheme", kKnown = "(max-width";  // "dark" is none
    // "(prefers-color-scheme: dark)" becomes "(max-width: dark)". A query for "light" is changed
    // in the same way. The search goes on from the replacement, which does not contain the text
    // again.
    for (std::size_t at = 0; (at = text.find(kUnknown, at)) != text.npos;) text.replace(at, kUnknown.size(), kKnown);
    return text;
}

PagePainter::PagePainter(std::string address, int width, int height, PageFiles& files)
    : base_(std::move(address)), view_(0, 0, width, height), files_(files) {}

void PagePainter::loadFonts() {
    // The weights 400 and 700 select the Medium and the Bold file. The layout itself is thrown
    // away.
    for (const int weight : {400, 700}) layOut("a", {&typefaceFor("", weight, litehtml::fontStyleNormal), 16});
}

// Returns an empty string for a missing, empty or unusable reference. One that has a scheme
// already is returned as it is, only trimmed.
std::string PagePainter::resolve(const char* reference, const char* base) const {
    std::string trimmed = reference ? reference : "";
    litehtml::trim(trimmed);
    if (trimmed.empty() || !schemeOf(trimmed).empty()) return trimmed;
    const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> url(curl_url(), curl_url_cleanup);
    const auto goTo = [&](const char* part) {
        return curl_url_set(url.get(), CURLUPART_URL, part, CURLU_ALLOW_SPACE) == CURLUE_OK;
    };
    char* whole = nullptr;
    // Setting a relative URL on a handle that already holds one resolves it against that one: with
    // a base path of /a/b.css, "c.png" becomes /a/c.png. An empty base counts as none, so the
    // page's own address is used.
    if (!goTo(base && *base ? base : base_.c_str()) || !goTo(trimmed.c_str()) ||
        curl_url_get(url.get(), CURLUPART_URL, &whole, 0) != CURLUE_OK) {
        return "";
    }
    const std::unique_ptr<char, decltype(&curl_free)> owned(whole, curl_free);
    // The string is copied before `owned` frees curl's memory.
    return whole;
}

// Of what the library cannot read as a colour, such as a gradient: its first one, or none. The library would take
// black, and nobody could read the text on it.
std::string PagePainter::resolve_color(const std::string& text) const {
    // "linear-gradient(#fff, #000)" gives "#fff". Without a '#', the result is transparent, which
    // setInk turns into black for letters. If no delimiter follows, substr stops at the end of the
    // text.
    const std::size_t first = text.find('#');
    return first == text.npos ? "rgba(0, 0, 0, 0)" : text.substr(first, text.find_first_of(" ,)", first) - first);
}

void PagePainter::set_base_url(const char* address) {
    // The new base may itself be relative to the old one. Anything that does not lead to a web
    // address leaves the old base in place.
    if (const std::string whole = resolve(address); isWebAddress(whole)) base_ = whole;
}

void PagePainter::get_image_size(const char* source, const char* base, litehtml::size& size) {
    const PageFile& file = files_.getPicture(resolve(source, base));
    size.width = file.width;
    size.height = file.height;
}

void PagePainter::import_css(std::string& text, const std::string& source, std::string& base) {
    // On entry `base` belongs to the importing sheet. On return it is the address of the imported
    // one, so that references inside that sheet are resolved against it.
    base = resolve(source.c_str(), base.c_str());
    // An address counts as taken even if its content is not here yet. The set is never emptied, so
    // this painter gives each sheet's text to litehtml at most once.
    text = styleSheets_.insert(base).second ? inLight(files_.get(base).content) : "";
}

void PagePainter::get_media_features(litehtml::media_features& media) const {
    media.type = litehtml::media_type_screen;
    media.width = media.device_width = view_.width;
    media.height = media.device_height = view_.height;
    media.color = 8;
    media.resolution = 96;
}

PagePainter::Handle PagePainter::create_font(const char* families, int size, int weight, litehtml::font_style style,
                                             unsigned decoration, litehtml::font_metrics* metrics) {
    // The size is clamped to 1 to 200, whatever the style sheet says.
    const TextStyle text{&typefaceFor(families, weight, style), static_cast<float>(std::clamp(size, 1, kLargestFont))};
    metrics->height = static_cast<int>(std::lround(text.lineHeight()));
    metrics->ascent = static_cast<int>(std::lround(text.size * text.typeface->baseline));
    // Derived from the rounded values, so that ascent and descent add up to the height exactly.
    metrics->descent = metrics->height - metrics->ascent;
    metrics->x_height = static_cast<int>(text.size / 2);
    // Spaces need drawing only for a decorated text, whose line would otherwise have gaps between
    // the words.
    metrics->draw_spaces = decoration != 0;
    // The caller owns this font until it passes the handle to delete_font.
    return reinterpret_cast<Handle>(new Font{text, metrics->ascent, decoration});
}

void PagePainter::delete_font(Handle font) { delete &fontOf(font); }

int PagePainter::text_width(const char* text, Handle font) {
    const Font& used = fontOf(font);
    // try_emplace finds a known text or inserts it with 0, so a text is laid out only the first
    // time.
    const auto [width, isNew] = used.widths.try_emplace(text);
    if (isNew) width->second = static_cast<int>(std::lround(layOut(text, used.style).front().width));
    return width->second;
}

void PagePainter::transform_text(std::string& text, litehtml::text_transform how) {
    if (text.empty() || how == litehtml::text_transform_none) return;
    // The steps below walk through UTF-8 characters, and an invalid sequence could lead them past
    // the end.
    text = validText(text);
    const bool onlyFirst = how == litehtml::text_transform_capitalize;
    // To capitalize changes just the first character, which can be several bytes long. The
    // replacement may differ in length, as "ß" becomes "SS".
    const gssize length = onlyFirst ? g_utf8_next_char(text.c_str()) - text.c_str() : std::ssize(text);
    const auto change = how == litehtml::text_transform_lowercase ? g_utf8_strdown : g_utf8_strup;
    const std::unique_ptr<char, decltype(&g_free)> changed(change(text.c_str(), length), g_free);
    text.replace(0, length, changed.get());
}

void PagePainter::draw_text(Handle context, const char* text, Handle handle, litehtml::web_color color,
                            const position& box) {
    const Stroke cairo(context, clips_);
    const Font& font = fontOf(handle);
    const double baseline = box.y + font.ascent;
    setInk(cairo, color);
    const double em = font.style.size;
    // The glyphs are drawn in a context that is scaled by this factor. Their positions are divided
    // by it beforehand, so that they still end up in pixels of the page. The y axis is turned
    // round, as cairo's points down.
    const double scale = em / kLayoutSize;
    const auto lines = layOut(text, font.style);
    // All of one font at once, since each call looks for the letters in this size anew.
    std::map<PangoFont*, std::vector<cairo_glyph_t>> glyphs;
    for (const PlacedGlyph& placed : lines.front().glyphs) {
        // Pango marks characters that no font has with this flag; the rest of the value is not a
        // glyph index.
        if (placed.glyph & PANGO_GLYPH_UNKNOWN_FLAG) continue;
        glyphs[placed.font].push_back({placed.glyph, placed.place.x / scale, -placed.place.y / scale});
    }
    cairo_save(cairo);
    cairo_translate(cairo, box.x, baseline);
    cairo_scale(cairo, scale, scale);
    for (const auto& [face, letters] : glyphs) {
        cairo_set_scaled_font(cairo, pango_cairo_font_get_scaled_font(PANGO_CAIRO_FONT(face)));
        cairo_show_glyphs(cairo, letters.data(), static_cast<int>(letters.size()));
    }
    // Ends the scaling, because the lines below are measured in pixels of the page.
    cairo_restore(cairo);
    // At a font size of 16, the line is 1 pixel thick. An underline starts 1.6 pixels below the
    // baseline, and a line through the text 4.8 pixels above it.
    const auto line = [&](double emsDown) {
        cairo_rectangle(cairo, box.x, baseline + emsDown * em, box.width, em / 16);
    };
    if (font.decoration & litehtml::font_decoration_underline) line(0.1);
    if (font.decoration & litehtml::font_decoration_linethrough) line(-0.3);
    cairo_fill(cairo);
}

void PagePainter::draw_list_marker(Handle context, const litehtml::list_marker& marker) {
    const Stroke cairo(context, clips_);
    border_radiuses corners;
    if (marker.marker_type != litehtml::list_style_type_square) {
        // addBox reduces this radius to half of the shorter side, which makes a square marker box
        // a full circle. Every type but the square is drawn this way.
        corners.top_left_x = corners.top_right_x = corners.bottom_left_x = corners.bottom_right_x = marker.pos.width;
    }
    setInk(cairo, marker.color);
    addBox(cairo, marker.pos, corners);
    cairo_fill(cairo);
}

void PagePainter::draw_background(Handle context, const litehtml::background_paint& background) {
    const Stroke cairo(context, clips_);
    // That of the whole page also fills the view below a short one.
    if (!background.is_root) {
        // The two clips intersect: the first gives the rounded outline, the second the area that
        // the background may fill.
        clipTo(cairo, background.border_box, background.border_radius);
        clipTo(cairo, background.clip_box);
    }
    setColor(cairo, background.color);
    cairo_paint(cairo);
    // The picture comes after the colour, which therefore shows through its transparent parts.
    const PageFile& file = files_.getPicture(resolve(background.image.c_str(), background.baseurl.c_str()));
    if (file.picture) drawPicture(cairo, file.picture.get(), background);
}

void PagePainter::draw_borders(Handle context, const litehtml::borders& borders, const position& box, bool) {
    // A side counts only if it has a width and a visible style. The other styles are all drawn as
    // solid lines.
    const auto widthOf = [](const litehtml::border& side) {
        return side.width > 0 && side.style > litehtml::border_style_hidden ? side.width : 0;
    };
    litehtml::margins widths;
    widths.left = widthOf(borders.left);
    widths.right = widthOf(borders.right);
    widths.top = widthOf(borders.top);
    widths.bottom = widthOf(borders.bottom);
    position inner = box;
    inner -= widths;
    border_radiuses innerCorners = borders.radius;
    innerCorners -= widths;

    // Each side is the part of the ring that lies in its band.
    const int round = std::max({borders.radius.top_left_x, borders.radius.top_right_x, borders.radius.bottom_left_x,
                                borders.radius.bottom_right_x, 0});
    const auto drawSide = [&](const litehtml::border& side, const position& band) {
        if (widthOf(side) == 0) return;
        // Each side has its own Stroke, so that the band of one side does not clip the next.
        const Stroke cairo(context, clips_);
        clipTo(cairo, band);
        addBox(cairo, box, borders.radius);
        addBox(cairo, inner, innerCorners);
        // Both outlines run in the same direction, so the default winding rule would fill the
        // inside too. With the even-odd rule only the ring between them is filled.
        cairo_set_fill_rule(cairo, CAIRO_FILL_RULE_EVEN_ODD);
        setColor(cairo, side.color);
        cairo_fill(cairo);
    };
    // The band must be high enough for the curve of the corners, but reach no further than the
    // middle of the box plus the border. With a border of 2 and a height of 40, a radius of 10
    // gives 10, and a radius of 30 gives 22.
    const int top = std::min(std::max(widths.top, round), box.height / 2 + widths.top);
    const int bottom = std::min(std::max(widths.bottom, round), box.height / 2 + widths.bottom);
    drawSide(borders.left, {box.x, box.y, widths.left, box.height});
    drawSide(borders.right, {inner.right(), box.y, widths.right, box.height});
    // Top and bottom come last, so their colours win where they overlap the left and right sides.
    drawSide(borders.top, {box.x, box.y, box.width, top});
    drawSide(borders.bottom, {box.x, box.bottom() - bottom, box.width, bottom});
}

void PagePainter::set_clip(const position& box, const border_radiuses& corners, bool, bool) {
    // Nothing is clipped yet. Each later Stroke applies the whole stack, until del_clip removes
    // the entry.
    clips_.push_back({box, corners});
}

void PagePainter::del_clip() {
    if (!clips_.empty()) clips_.pop_back();
}

}  // namespace engine
