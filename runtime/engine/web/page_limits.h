#pragma once

#include <litehtml/litehtml.h>

#include <string>

// A page is outside data, laid out on the main thread by a library that calls itself for each level of nesting and
// lays some elements out more than once on each. These limits refuse the usual excesses at once; what else would
// stop or stall it is found by a rehearsal.
namespace engine {

inline constexpr int kTallestPage = 100'000;
// Style sheets and the numbers of lists make text that is not written in the page.
inline constexpr std::size_t kMostTextBytes = 512 << 10;
// Each draws its letters anew.
inline constexpr int kMostFonts = 64;

// All layers counted: on one screen, a hundred of them.
inline constexpr std::size_t kMostPixelsOfPictures = 32 << 20;

// Of bytes, elements and nesting.
bool isWithinPageLimits(const std::string& html);

// The work of laying out one document.
class LayoutBudget {
public:
    // The library's element for a tag, which pays for each layout from this budget and throws when that is spent.
    // Null for those that cannot be nested in themselves.
    litehtml::element::ptr makeElement(std::string_view tag, const litehtml::document::ptr& document);
    void spend();

private:
    int left_ = 200'000;
};

}  // namespace engine
