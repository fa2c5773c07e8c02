#pragma once

#include <sys/types.h>

#include <optional>
#include <string>

#include "engine/pictures/image.h"
#include "engine/web/page_talk.h"

// One web page in a program of its own, which gets it, lays it out and draws it. Pages are outside data, and the
// libraries for them answer some with a crash, or with work and memory without end: that ends the program then, while
// the game goes on. It starts with the address and ends with this object. Main thread only.
namespace engine {

class RenderedPage {
public:
    // `view` is in pixels of the page. The first strip is asked for at once.
    RenderedPage(const std::string& address, Size view, const PageStrip& first);
    ~RenderedPage();
    RenderedPage(const RenderedPage&) = delete;
    RenderedPage& operator=(const RenderedPage&) = delete;

    // One strip at a time.
    void ask(const PageStrip& strip);
    bool isDrawing() const { return isDrawing_; }
    // What has been asked for last, once it is there. To be looked for in each frame.
    std::optional<Image> takeStrip();
    const PageStrip& asked() const { return asked_; }
    // The program has died of the page.
    bool hasEnded() const { return hasEnded_; }

    // Known with the first strip, which is empty when the page is not loaded.
    const PageFacts& facts() const { return facts_; }

private:
    bool readFile(void* target, std::size_t size, std::size_t from) const;

    int line_ = -1;
    int file_ = -1;
    pid_t program_ = 0;
    PageStrip asked_;
    bool isDrawing_ = false;
    PageFacts facts_;
    bool hasEnded_ = false;
};

}  // namespace engine
