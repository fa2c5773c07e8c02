#pragma once

#include <litehtml/litehtml.h>

#include "engine/pictures/image.h"
#include "engine/web/page_talk.h"
#include "page_files.h"
#include "page_painter.h"

// One HTML document with all its files, laid out by litehtml. That is made for decent pages: others end the program.
namespace engine {

class Page {
public:
    // Pictures are kept no wider than this.
    Page(const PageOrder& order, int mostPixelsAcross);

    PageFacts facts() const;
    Image picture(const PageStrip& strip) const;

private:
    void layOut(int width);

    PageFiles files_;
    const PageFile& file_;
    std::unique_ptr<PagePainter> painter_;
    litehtml::document::ptr document_;  // uses the painter until its end; null when the page is not here
    float shrinking_ = 1;               // so that all of a wide page is seen, it is drawn smaller
};

}  // namespace engine
