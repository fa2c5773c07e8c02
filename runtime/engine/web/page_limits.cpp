/*
 * Refuses pages that are too large and meters the work of laying out the others.
 * isWithinPageLimits counts bytes and tags, then has gumbo parse the page and walks the resulting
 * tree. LayoutBudget works later, during layout: it hands litehtml elements that take one from a
 * shared count each time they are laid out, and ends the layout with an exception when nothing is
 * left.
 */
#include "engine/web/page_limits.h"

#include <gumbo.h>
#include <litehtml/el_anchor.h>
#include <litehtml/el_div.h>
#include <litehtml/el_font.h>
#include <litehtml/el_para.h>
#include <litehtml/el_table.h>
#include <litehtml/el_td.h>
#include <litehtml/el_tr.h>

#include <algorithm>
#include <stdexcept>

namespace engine {
namespace {

constexpr std::size_t kMostBytes = 256 << 10;
constexpr std::ptrdiff_t kMostTags = 6000;
constexpr int kDeepestNesting = 64;
constexpr int kLargestSpan = 100;

// A table has a cell for all that a span covers.
bool spansTooMuch(const GumboElement& element) {
    return std::ranges::any_of(std::array{"colspan", "rowspan"}, [&](const char* name) {
        const GumboAttribute* span = gumbo_get_attribute(&element.attributes, name);
        // A span of 100 passes and 101 does not. Text that is no number reads as 0 and passes,
        // while "-1" wraps around to a huge number and is refused.
        return span && std::strtoul(span->value, nullptr, 10) > kLargestSpan;
    });
}

// Mending misplaced tags can make many more elements than were written.
bool fits(const GumboNode& node, int depth, std::ptrdiff_t& elementsLeft) {
    if (node.type != GUMBO_NODE_ELEMENT && node.type != GUMBO_NODE_TEMPLATE) return true;
    // The count is shared by the whole tree: the 6000th element brings it to 0 and passes, the
    // next one fails. The test of the depth also bounds this function's own recursion.
    if (depth > kDeepestNesting || --elementsLeft < 0 || spansTooMuch(node.v.element)) return false;
    const GumboVector& children = node.v.element.children;
    return std::all_of(children.data, children.data + children.length, [&](const void* child) {
        return fits(*static_cast<const GumboNode*>(child), depth + 1, elementsLeft);
    });
}

// Puts a payment before the layout of any litehtml element class. An element that its parent lays
// out three times pays three times, so the cost of nested repeats shows up in full.
template <typename Element>
class Paying : public Element {
public:
    Paying(const litehtml::document::ptr& document, LayoutBudget& budget) : Element(document), budget_(budget) {}

    int render(int x, int y, int width, bool secondPass) override {
        budget_.spend();
        return Element::render(x, y, width, secondPass);
    }

private:
    // Belongs to the painter, which therefore has to outlive the document's elements.
    LayoutBudget& budget_;
};

}  // namespace

bool isWithinPageLimits(const std::string& html) {
    // These cheap counts spare gumbo the worst input. End tags count as well, so 3000 pairs of
    // tags use up the whole allowance.
    if (html.size() > kMostBytes || std::ranges::count(html, '<') > kMostTags) return false;
    GumboOptions options = kGumboDefaultOptions;
    // Keeps gumbo from recording errors, which nothing here reads.
    options.max_errors = 0;
    GumboOutput* parsed = gumbo_parse_with_options(&options, html.data(), html.size());
    std::ptrdiff_t elementsLeft = kMostTags;
    const bool isWithin = fits(*parsed->root, 0, elementsLeft);
    gumbo_destroy_output(&options, parsed);
    return isWithin;
}

litehtml::element::ptr LayoutBudget::makeElement(std::string_view tag, const litehtml::document::ptr& document) {
    using namespace litehtml;
    static constexpr std::string_view kOwnKinds[] = {"base", "body",   "br",    "img",  "li",
                                                     "link", "script", "style", "title"};
    // On null, litehtml makes its own element, which does not pay.
    if (std::ranges::count(kOwnKinds, tag) != 0) return nullptr;
    // Each tag needs the class that litehtml itself would use, since that class handles the tag's
    // own attributes, such as the spans of a cell.
    if (tag == "a") return std::make_shared<Paying<el_anchor>>(document, *this);
    if (tag == "div") return std::make_shared<Paying<el_div>>(document, *this);
    if (tag == "font") return std::make_shared<Paying<el_font>>(document, *this);
    if (tag == "p") return std::make_shared<Paying<el_para>>(document, *this);
    if (tag == "table") return std::make_shared<Paying<el_table>>(document, *this);
    if (tag == "td" || tag == "th") return std::make_shared<Paying<el_td>>(document, *this);
    if (tag == "tr") return std::make_shared<Paying<el_tr>>(document, *this);
    return std::make_shared<Paying<html_tag>>(document, *this);
}

void LayoutBudget::spend() {
    // The 200,000th layout still passes. documentOf catches the exception and returns null.
    if (--left_ < 0) throw std::length_error("the page is too intricate");
}

}  // namespace engine
