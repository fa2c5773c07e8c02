/*
 * Turns HTML text into a litehtml document, draws strips of it through cairo and looks up its
 * links. A page is first written out as plain text, together with the files it has so far;
 * canBeShown reads that text back and puts the library through the same steps with a painter that
 * draws nothing. layOut then builds the real document, and height, picture, linkAt and placeOfLink
 * read from it, so they need a layOut that returned true. When more files have come, both steps
 * are done again.
 */
#include "engine/web/page.h"

#include <cmath>
#include <istream>
#include <sstream>

#include "engine/text/text_layout.h"
#include "engine/web/page_limits.h"
#include "engine/web/page_painter.h"

namespace engine {
namespace {

// What elements look like unless the page says otherwise.
constexpr char kDefaultStyle[] = R"(
html, body, address, article, aside, blockquote, center, dd, div, dl, dt, figcaption, figure, footer, form,
h1, h2, h3, h4, h5, h6, header, hr, main, nav, ol, p, pre, section, ul { display: block }
head, link, meta, script, style, template, title { display: none }
html { width: 100%; position: relative }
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

// Made on first use and never deleted, so the style sheet above is parsed once and stays valid for
// as long as a document may refer to it.
litehtml::context& defaults() {
    static litehtml::context& context = []() -> litehtml::context& {
        auto* made = new litehtml::context;
        made->load_master_stylesheet(kDefaultStyle);
        return *made;
    }();
    return context;
}

// Null at our own limit of work, and when the library refuses a number.
litehtml::document::ptr documentOf(const std::string& html, PagePainter& painter, Size view) {
    // The painter's budget throws from inside the library's layout when it is spent. That ends
    // here as null, so callers have to test for null and need no handler of their own.
    try {
        const auto document = litehtml::document::createFromUTF8(html.c_str(), &painter, &defaults());
        document->render(static_cast<int>(view.width));
        return document;
    } catch (const std::exception&) {
        return nullptr;
    }
}

// In the rehearsal's input.
void write(std::ostream& output, const std::string& text) { output << text.size() << ' ' << text; }
// Reads a length, skips one space and takes exactly that many bytes, so the text may itself hold
// spaces or digits: "5 a b c" gives "a b c". The next number can follow without a gap.
std::string readText(std::istream& input) {
    std::size_t size = 0;
    input >> size;
    std::string text(size, 0);
    input.ignore().read(text.data(), std::ssize(text));
    return text;
}

// Goes down into the first child that is not white space until there is none. In a link that holds
// a space and then a bold "Play now", it passes over the space, enters the bold element and
// returns the word "Play". An element without such a child is returned itself.
litehtml::element::ptr firstWordOf(const litehtml::element::ptr& element) {
    for (std::size_t i = 0; i < element->get_children_count(); ++i) {
        const auto child = element->get_child(static_cast<int>(i));
        if (!child->is_white_space()) return firstWordOf(child);
    }
    return element;
}

}  // namespace

Page::Page(std::string address, const std::string& html) : address_(std::move(address)), html_(validText(html)) {}

// Defined here because the header knows PagePainter by name only, and unique_ptr needs the whole
// type to delete it.
Page::~Page() = default;

// The order of writing is the order in which canBeShown reads, so the two must change together. A
// view of 400 by 600, the address "x:y" and the page "<p>Hi" begin as "400 600 3 x:y5 <p>Hi".
std::unique_ptr<Rehearsal> Page::rehearse(Size view) const {
    std::ostringstream input;
    input << view.width << ' ' << view.height << ' ';
    write(input, address_);
    write(input, html_);
    // This includes the empty entries of files that were asked for and have not come. Of a picture
    // only the size goes along, which is all that layout needs.
    for (const auto& [address, file] : files_.all()) {
        write(input, address);
        write(input, file.styleSheet);
        input << file.size.width << ' ' << file.size.height << ' ';
    }
    return std::make_unique<Rehearsal>(std::move(input).str());
}

bool Page::layOut(Size view) {
    // The old document still uses the old painter, which the next line destroys, so the document
    // has to go first.
    document_ = nullptr;
    painter_ = std::make_unique<PagePainter>(address_, view, files_);
    document_ = documentOf(html_, *painter_, view);
    // The height is tested here and not in the rehearsal, whose letters have guessed sizes. A
    // height of exactly kTallestPage still passes.
    return document_ && document_->height() <= kTallestPage;
}

// Goes through all that will be asked of the libraries. Even the look at the limits lets one of them read the page.
bool Page::canBeShown(std::istream& input) {
    Size view;
    input >> view.width >> view.height;
    const std::string address = readText(input);
    const std::string html = readText(input);
    PageFiles files;
    while (input.peek() != EOF) {
        const std::string name = readText(input);
        PageFiles::File file{.styleSheet = readText(input)};
        input >> file.size.width >> file.size.height;
        // Takes the space that rehearse writes after each file. If it stayed, peek would not see
        // the end after the last file and the loop would read one file too many.
        input.ignore();
        files.add(name, std::move(file));
    }
    if (!isWithinPageLimits(html)) return false;
    BlindPainter painter(address, view, files);
    const auto document = documentOf(html, painter, view);
    if (!document) return false;
    // Pictures reach the painter when the page is drawn, so this must come before their pixels are
    // compared below.
    document->draw(0, 0, 0, nullptr);
    // The result is dropped: this just runs the search that linkAt will make later, from a point
    // outside the page's corner.
    document->root()->get_element_by_point(-1, -1, -1, -1);
    return painter.bytesOfText() <= kMostTextBytes && painter.fonts() <= kMostFonts &&
           painter.pixelsOfPictures() <= kMostPixelsOfPictures;
}

float Page::height() const { return static_cast<float>(document_->height()); }

Image Page::picture(int width, int top, int height, float scale) const {
    const auto onPage = [&](int pixels) { return static_cast<int>(std::ceil(static_cast<float>(pixels) / scale)); };
    // One pixel is added above and one below to make up for the rounding. At scale 3, a top and
    // height of 100 are both rounded up to 34, so the strip goes from 33 to 69, while the drawing
    // needs 33.3 to 66.7. Without the first pixel its upper edge would be missing.
    const litehtml::position strip(0, onPage(top) - 1, onPage(width), onPage(height) + 2);
    return drawnByCairo(width, height, [&](cairo_t* cairo) {
        // Cairo applies the later call to the coordinates first, so this shift is in pixels of the
        // drawing. After the scaling it would be multiplied by the scale.
        cairo_translate(cairo, 0, -top);
        cairo_scale(cairo, scale, scale);
        document_->draw(reinterpret_cast<litehtml::uint_ptr>(cairo), 0, 0, &strip);
    });
}

std::string Page::linkAt(Vec2 place) const {
    const int x = static_cast<int>(place.x);
    const int y = static_cast<int>(place.y);
    // The element found is often a word or a bold part inside the link, so the search climbs
    // through the parents. An anchor without href is passed over like any other element.
    for (auto element = document_->root()->get_element_by_point(x, y, x, y); element; element = element->parent()) {
        const char* link = element->get_tagName() == std::string_view("a") ? element->get_attr("href") : nullptr;
        // A place within the page is no other page.
        if (link) return *link == '#' ? "" : painter_->resolve(link);
    }
    return "";
}

std::optional<Vec2> Page::placeOfLink(std::string_view text) const {
    for (const auto& link : document_->root()->select_all("a")) {
        std::string words;
        link->get_text(words);
        litehtml::trim(words);
        // The trimmed text has to be equal as a whole, and the first such link in the document
        // wins.
        if (words != text) continue;
        // A link broken over two lines can have a box whose middle lies beside its words; the
        // middle of its first word is on the link.
        const litehtml::position box = firstWordOf(link)->get_placement();
        return Rect(box.x, box.y, box.width, box.height).middle();
    }
    return {};
}

}  // namespace engine
