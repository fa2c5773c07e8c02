#pragma once

#include <map>
#include <set>
#include <string>
#include <utility>

#include "engine/drawing/cairo_image.h"

// The pictures and style sheets of one page, by their whole address. Asking for one that is not here makes it wanted.
// They are limited in number and size: what lies beyond is left out of the page.
namespace engine {

class PageFiles {
public:
    // Null and empty while it is not here.
    cairo_surface_t* picture(const std::string& address);
    std::string styleSheet(const std::string& address);

    // Each address only once.
    std::set<std::string> takeWanted() { return std::exchange(wanted_, {}); }
    void add(const std::string& address, const std::string& bytes);

    struct File {
        std::string bytes;
        CairoSurface picture;  // null for a style sheet
    };
    const std::map<std::string, File>& all() const { return files_; }

private:
    const File* find(const std::string& address);

    std::map<std::string, File> files_;
    std::set<std::string> wanted_;
    std::size_t pixels_ = 0;
    std::size_t styleBytes_ = 0;  // as often as they were asked for: style sheets can import each other in a circle
};

}  // namespace engine
