#pragma once

#include <iomanip>
#include <istream>
#include <map>
#include <optional>
#include <ostream>
#include <string>
#include <vector>

#include "engine/core/geometry.h"

// What the game and the program "page_renderer" say to each other about one page. They share a line, and a file in
// memory for all that is too long for it.
//
// The game writes a PageOrder into the file and starts the program. Then it asks one question at a time: a PageStrip on
// the line. The program draws it into the file, from the beginning, as an Image has its pixels. Its answer on the line
// is the number of bytes that follow them there: behind the first strip the PageFacts, later none.
//
// The program works on whatever the web holds, and may have fallen into its hands. So the game copies what lies in the
// file before it reads it, makes room for what it has asked for, not for what it is told, and limits the rest.
namespace engine {

// Files of the program. It reads the order as its input.
inline constexpr int kPageFile = 0;
inline constexpr int kPageLine = 3;

struct PageOrder {
    std::string address;
    int width = 0;  // of the view, in pixels of the page
    int height = 0;
    std::string roots;  // as for setHttpRoots
    // In place of the web, by address. For tests.
    std::optional<std::map<std::string, std::string>> files;
};

// Of the page drawn at `scale`, in the pixels of that drawing. It is as wide as the page.
struct PageStrip {
    int width = 0;
    int top = 0;
    int height = 0;
    float scale = 0;

    friend bool operator==(const PageStrip&, const PageStrip&) = default;
};

// In pixels of the page, from its top left. One of several lines has a place on each, and its text with the first.
struct PageLink {
    Rect place;
    std::string address;  // whole
    std::string text;
};

struct PageFacts {
    bool isLoaded = false;
    std::string movedTo;  // a redirection, which is not followed
    int height = 0;       // in pixels of the page
    std::vector<PageLink> links;
};

inline constexpr unsigned kMostBytesOfFacts = 256 << 10;  // links beyond them lead nowhere

inline std::ostream& operator<<(std::ostream& output, const PageOrder& order) {
    output << std::quoted(order.address) << ' ' << order.width << ' ' << order.height << ' ' << std::quoted(order.roots)
           << ' ' << order.files.has_value();
    if (!order.files) return output;
    for (const auto& [address, file] : *order.files) output << std::quoted(address) << std::quoted(file);
    return output;
}

inline std::istream& operator>>(std::istream& input, PageOrder& order) {
    bool hasFiles = false;
    input >> std::quoted(order.address) >> order.width >> order.height >> std::quoted(order.roots) >> hasFiles;
    if (!hasFiles) return input;
    order.files.emplace();
    for (std::string address, file; input >> std::quoted(address) >> std::quoted(file);) (*order.files)[address] = file;
    return input;
}

inline std::ostream& operator<<(std::ostream& output, const PageFacts& facts) {
    output << facts.isLoaded << ' ' << std::quoted(facts.movedTo) << facts.height;
    for (const auto& [place, address, text] : facts.links) {
        output << ' ' << place.x << ' ' << place.y << ' ' << place.width << ' ' << place.height << ' '
               << std::quoted(address) << std::quoted(text);
    }
    return output;
}

// A link that is cut off at the end is left out.
inline std::istream& operator>>(std::istream& input, PageFacts& facts) {
    facts.links.clear();
    input >> facts.isLoaded >> std::quoted(facts.movedTo) >> facts.height;
    for (PageLink link; input >> link.place.x >> link.place.y >> link.place.width >> link.place.height >>
                        std::quoted(link.address) >> std::quoted(link.text);) {
        facts.links.push_back(link);
    }
    return input;
}

}  // namespace engine
