#pragma once

#include <map>
#include <set>
#include <string>
#include <utility>

#include "engine/drawing/cairo_image.h"
#include "engine/pictures/texture.h"

// The pictures and style sheets of one page, by their whole address. Asking for one that is not here makes it wanted.
// They are limited in number and size: what lies beyond is left out of the page.
namespace engine {

class PageFiles {
public:
    struct File {
        std::string styleSheet;
        Size size;             // of a picture, in pixels of the page
        CairoSurface picture;  // null in a rehearsal, which draws nothing
    };
    // Null and empty while it is not here.
    const File* find(const std::string& address);
    std::string styleSheet(const std::string& address);

    // Each address only once.
    std::set<std::string> takeWanted() { return std::exchange(wanted_, {}); }
    // To be asked before a picture is opened, since that is what takes the time. False when it would be too much.
    bool takeRoomFor(std::size_t pixels);
    void addPicture(const std::string& address, const Texture& picture);
    void addStyleSheet(const std::string& address, const std::string& text);
    void add(const std::string& address, File file) { files_[address] = std::move(file); }

    const std::map<std::string, File>& all() const { return files_; }

private:
    std::map<std::string, File> files_;
    std::set<std::string> wanted_;
    std::size_t pixels_ = 0;
    std::size_t styleBytes_ = 0;  // as often as they were asked for: style sheets can import each other in a circle
};

}  // namespace engine
