#pragma once

#include <string>

#include "engine/core/geometry.h"

// What the director shows its scenes in: a window (window.h), or nothing at all in tests. The director
// owns it and calls it in each round of the run loop: deliverInput, then the frame step, which draws.
//
// Input comes in by director().input(), touches through director().pointAt(pixel). Minimising is
// director().toBackground(), restoring toForeground(), closing the window close().
namespace engine {

class Node;
class Texture;

class View {
public:
    virtual ~View() = default;

    // In pixels; it never changes, though a window may show it larger or smaller.
    virtual Size frameSize() const = 0;
    virtual void deliverInput() {}
    // It will be drawn later, and the frame that first shows it shall not take longer for that.
    virtual void prepare(const Texture&) {}
    virtual void draw(const Node&) {}
    // Draws once more, off screen, and saves the picture in frame pixels as .png or .jpg.
    virtual bool save(const Node&, const std::string& /*path*/) { return false; }
    virtual void keepScreenOn(bool) {}
    virtual void copyToClipboard(const std::string& /*text*/) {}
};

// Has a size and shows nothing.
class NoView : public View {
public:
    explicit NoView(Size frameSize) : frameSize_(frameSize) {}
    Size frameSize() const override { return frameSize_; }

private:
    Size frameSize_;
};

}  // namespace engine
