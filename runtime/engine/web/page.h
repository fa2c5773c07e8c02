#pragma once

#include <iosfwd>
#include <memory>
#include <optional>
#include <string>

#include "engine/core/geometry.h"
#include "engine/web/page_files.h"
#include "engine/web/rehearsal.h"

namespace litehtml {
class document;
}

// One HTML document, laid out by litehtml. Places are in pixels of the page, from its top left. Main thread only.
namespace engine {

class PagePainter;

class Page {
public:
    Page(std::string address, const std::string& html);
    ~Page();

    PageFiles& files() { return files_; }

    // Whether it can be laid out with the files that are there by now, or is too large or too intricate for that.
    std::unique_ptr<Rehearsal> rehearse(Size view) const;
    // What the rehearsal's program does with its input.
    static bool canBeShown(std::istream& input);
    // Only after that has passed. When it is false, nothing below may be asked.
    [[nodiscard]] bool layOut(Size view);
    float height() const;

    // A strip of the whole page drawn at `scale`; its width, top and height are in the pixels of that drawing.
    Image picture(int width, int top, int height, float scale) const;

    // The whole address; "" when there is no link.
    std::string linkAt(Vec2 place) const;
    std::optional<Vec2> placeOfLink(std::string_view text) const;

private:
    std::string address_;
    std::string html_;
    PageFiles files_;
    std::unique_ptr<PagePainter> painter_;
    std::shared_ptr<litehtml::document> document_;  // uses the painter until its end
};

}  // namespace engine
