#pragma once

#include <litehtml/litehtml.h>

#include <set>
#include <string>
#include <vector>

#include "page_files.h"

// All that litehtml asks of its surroundings for one document: fonts, files, and drawing. What it calls a device
// context is a cairo_t.
namespace engine {

// A page or style sheet without its colours for the dark. The library would take them, as it says yes to every question
// about the screen that it does not know.
std::string inLight(std::string text);

class PagePainter : public litehtml::document_container {
public:
    // The view's size is in pixels of the page.
    PagePainter(std::string address, int width, int height, PageFiles& files);

    // It takes longest, and can be done before there is a page.
    static void loadFonts();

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

    std::string resolve_color(const std::string& text) const override;

    void set_base_url(const char* address) override;
    void load_image(const char* source, const char* base, bool) override { files_.get(resolve(source, base)); }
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
    litehtml::element::ptr create_element(const char*, const litehtml::string_map&,
                                          const litehtml::document::ptr&) override {
        return nullptr;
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
    std::set<std::string> styleSheets_;  // each is taken once: they can import each other in a circle
    std::vector<Box> clips_;
};

}  // namespace engine
