#pragma once

#include <litehtml/litehtml.h>

#include <string>
#include <vector>

#include "engine/core/geometry.h"
#include "engine/web/page_files.h"
#include "engine/web/page_limits.h"

// All that litehtml asks of its surroundings for one document: fonts, files, and drawing. What it calls a device
// context is a cairo_t.
namespace engine {

class PagePainter : public litehtml::document_container {
public:
    PagePainter(std::string address, Size view, PageFiles& files);

    // As it stands in the page, or in the style sheet at `base`.
    std::string resolve(const char* reference, const char* base = nullptr) const;

private:
    using Handle = litehtml::uint_ptr;

    Handle create_font(const char* families, int size, int weight, litehtml::font_style style, unsigned decoration,
                       litehtml::font_metrics* metrics) override;
    void delete_font(Handle font) override;
    int text_width(const char* text, Handle font) override;
    void transform_text(std::string& text, litehtml::text_transform how) override;
    int pt_to_px(int points) const override { return points * 4 / 3; }
    int get_default_font_size() const override { return 16; }
    const char* get_default_font_name() const override { return "sans-serif"; }

    void set_base_url(const char* address) override;
    void load_image(const char* source, const char* base, bool) override { files_.find(resolve(source, base)); }
    void get_image_size(const char* source, const char* base, litehtml::size& size) override;
    void import_css(std::string& text, const std::string& source, std::string& base) override;

    void draw_text(Handle context, const char* text, Handle font, litehtml::web_color color,
                   const litehtml::position& box) override;
    void draw_list_marker(Handle context, const litehtml::list_marker& marker) override;
    void draw_background(Handle context, const litehtml::background_paint& background) override;
    void draw_borders(Handle context, const litehtml::borders& borders, const litehtml::position& box, bool) override;
    void set_clip(const litehtml::position& box, const litehtml::border_radiuses& corners, bool, bool) override;
    void del_clip() override;

    void get_client_rect(litehtml::position& client) const override { client = view_; }
    void get_media_features(litehtml::media_features& media) const override;
    void get_language(std::string& language, std::string&) const override { language = "en"; }
    litehtml::element::ptr create_element(const char* tag, const litehtml::string_map&,
                                          const litehtml::document::ptr& document) override {
        return budget_.makeElement(tag, document);
    }

    // There is no title bar and no pointer, and taps are looked up by the page.
    void set_caption(const char*) override {}
    void set_cursor(const char*) override {}
    void link(const litehtml::document::ptr&, const litehtml::element::ptr&) override {}
    void on_anchor_click(const char*, const litehtml::element::ptr&) override {}

    struct Box {
        litehtml::position place;
        litehtml::border_radiuses corners;
    };
    class Stroke;

    std::string base_;
    litehtml::position view_;
    PageFiles& files_;
    LayoutBudget budget_;
    std::vector<Box> clips_;
};

// For a rehearsal: it guesses the size of letters and draws nothing, since loading the fonts would take longest.
class BlindPainter final : public PagePainter {
public:
    using PagePainter::PagePainter;

    // What the font library would have had to set.
    std::size_t bytesOfText() const { return bytesOfText_; }
    int fonts() const { return fonts_; }
    // What pictures would cover, all layers counted.
    std::size_t pixelsOfPictures() const { return pixelsOfPictures_; }

private:
    using Handle = litehtml::uint_ptr;  // of a font: its size

    Handle create_font(const char*, int size, int, litehtml::font_style, unsigned, litehtml::font_metrics*) override;
    void delete_font(Handle) override {}
    int text_width(const char* text, Handle font) override;

    void draw_text(Handle, const char*, Handle, litehtml::web_color, const litehtml::position&) override {}
    void draw_list_marker(Handle, const litehtml::list_marker&) override {}
    void draw_background(Handle, const litehtml::background_paint& background) override;
    void draw_borders(Handle, const litehtml::borders&, const litehtml::position&, bool) override {}

    std::size_t bytesOfText_ = 0;
    int fonts_ = 0;
    std::size_t pixelsOfPictures_ = 0;
};

}  // namespace engine
