#include "page.h"

#include <algorithm>
#include <cmath>
#include <string_view>
#include <utility>

#include "engine/text/text_layout.h"

namespace engine {
namespace {

// What elements look like unless the page says otherwise.
constexpr char kDefaultStyle[] = R"(
html, body, address, article, aside, blockquote, center, dd, div, dl, dt, figcaption, figure, footer, form,
h1, h2, h3, h4, h5, h6, header, hr, main, nav, ol, p, pre, section, ul { display: block }
head, link, meta, script, style, template, title { display: none }
html { position: relative }
body { margin: 8px }
p, dl, ol, ul, pre { margin: 1em 0 }
blockquote, figure { margin: 1em 40px }
h1, h2, h3, h4, h5, h6, b, strong, th { font-weight: bold }
h1 { font-size: 2em; margin: 0.67em 0 }
h2 { font-size: 1.5em; margin: 0.83em 0 }
h3 { font-size: 1.17em; margin: 1em 0 }
h4, h5, h6 { margin: 1.33em 0 }
i, em, cite { font-style: italic }
u, ins { text-decoration: underline }
s, del { text-decoration: line-through }
small { font-size: 0.83em }
pre, code { font-family: monospace }
pre { white-space: pre }
center, th { text-align: center }
a:link { color: #266ec8; text-decoration: underline }
img { display: inline-block }
br { display: inline-block }
hr { margin: 0.5em 0; border-top: 1px solid #ccc }
ol, ul { padding-left: 32px }
ul { list-style-type: disc }
ol { list-style-type: decimal }
li { display: list-item }
dd { margin-left: 32px }
table { display: table; border-collapse: separate; border-spacing: 2px }
thead, tbody, tfoot { display: table-row-group; vertical-align: middle }
tr { display: table-row; vertical-align: inherit }
td, th { display: table-cell; vertical-align: inherit; padding: 1px }
caption { display: table-caption }
)";

litehtml::context& defaults() {
    static litehtml::context& context = []() -> litehtml::context& {
        auto* made = new litehtml::context;
        made->load_master_stylesheet(kDefaultStyle);
        return *made;
    }();
    return context;
}

// Words and pictures of one line that lie side by side have one place.
void addPlaces(const litehtml::element::ptr& element, std::vector<Rect>& places) {
    litehtml::position box = element->get_placement();
    if (box.width > 0 && box.height > 0) {
        box += element->get_paddings();
        const Rect place(box.x, box.y, box.width, box.height);
        const bool goesOn = !places.empty() && places.back().y == place.y && places.back().right() == place.x;
        goesOn ? void(places.back().width += place.width) : places.push_back(place);
    }
    for (std::size_t i = 0; i < element->get_children_count(); ++i) {
        addPlaces(element->get_child(static_cast<int>(i)), places);
    }
}

// What is folded away has a place, too.
bool isSeenAt(const Rect& place, const litehtml::element::ptr& link) {
    const int x = static_cast<int>(place.middle().x);
    const int y = static_cast<int>(place.middle().y);
    auto element = link->get_document()->root()->get_element_by_point(x, y, x, y);
    while (element && element != link) element = element->parent();
    return element != nullptr;
}

}  // namespace

Page::Page(const PageOrder& order, int mostPixelsAcross)
    : files_(order.files, mostPixelsAcross), file_(files_.get(order.address)) {
    PagePainter::loadFonts();
    files_.wait();
    if (!file_.isHere) return;
    const std::string html = inLight(validText(file_.content));
    do {
        document_ = nullptr;
        painter_ = std::make_unique<PagePainter>(order.address, order.width, order.height, files_);
        document_ = litehtml::document::createFromUTF8(html.c_str(), painter_.get(), &defaults());
    } while (files_.wait());  // for the files that it names, which may name others
    layOut(order.width);
}

void Page::layOut(int width) {
    document_->render(width);
    const auto body = document_->root()->select_one("body");
    const bool cutsItself = body && body->get_style_property("overflow-x", false, "") == std::string_view("hidden");
    if (cutsItself || document_->width() <= width) return;
    const int widest = width * 5 / 2;  // as for large screens; in a wider one letters could not be read
    document_->render(std::min(document_->width(), widest));  // for all else to have that width, too
    shrinking_ = static_cast<float>(width) / static_cast<float>(std::min(document_->width(), widest));
}

PageFacts Page::facts() const {
    if (!document_) return {.movedTo = file_.movedTo};
    PageFacts facts{.isLoaded = true, .height = static_cast<int>(std::ceil(document_->height() * double{shrinking_}))};
    for (const auto& element : document_->root()->select_all("a")) {
        const char* reference = element->get_attr("href");
        if (!reference || *reference == '#') continue;  // a place within the page is no other page
        PageLink link{.address = painter_->resolve(reference)};
        element->get_text(link.text);
        litehtml::trim(link.text);
        std::vector<Rect> places;
        addPlaces(element, places);
        for (const Rect& place : places) {
            if (!isSeenAt(place, element)) continue;
            const Rect drawn(Vec2(place.x, place.y) * shrinking_, place.size() * shrinking_);
            facts.links.push_back({drawn, link.address, std::exchange(link.text, "")});
        }
    }
    return facts;
}

Image Page::picture(const PageStrip& strip) const {
    if (!document_) return Image(strip.width, strip.height);
    const float scale = strip.scale * shrinking_;
    const auto onPage = [&](int pixels) { return static_cast<int>(std::ceil(static_cast<float>(pixels) / scale)); };
    // Below a short page goes on what fills its end.
    const int top = std::min(onPage(strip.top), document_->height()) - 1;
    const litehtml::position part(0, top, onPage(strip.width), onPage(strip.height) + 2);
    return drawnByCairo(strip.width, strip.height, [&](cairo_t* cairo) {
        cairo_translate(cairo, 0, -strip.top);
        cairo_scale(cairo, scale, scale);
        document_->draw(reinterpret_cast<litehtml::uint_ptr>(cairo), 0, 0, &part);
    });
}

}  // namespace engine
