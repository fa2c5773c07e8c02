#pragma once

#include <string>

#include "engine/core/geometry.h"

// Shows the scenes of the director in a window (window.h), or nowhere in most tests. The director owns the view. Each
// round of the run loop calls processInput and then runs the frame step, which calls draw.
//
// A view passes its input to director().input() and converts positions with director().pixelToPoint(pixel). It calls
// director().enterBackground() when its window is minimised, enterForeground() when the window is restored, and
// closeApplication() when the window is closed.
namespace engine {

class Node;
class Texture;

class View {
public:
    virtual ~View() = default;

    // Returns the size of a frame in pixels, which never changes. If the window is resized, the frame is shown larger
    // or smaller.
    virtual Size frameSize() const = 0;
    virtual void processInput() {}
    // Starts to load the texture before a frame needs it.
    virtual void preloadTexture(const Texture&) {}
    virtual void draw(const Node&) {}
    // Draws the scene once more, off screen, and saves the picture in frame size as .png or .jpg.
    virtual bool saveScreenshot(const Node&, const std::string& /*path*/) { return false; }
    virtual void keepScreenOn(bool) {}
    virtual void copyToClipboard(const std::string& /*text*/) {}
};

// A view for tests, which has a frame size but shows nothing.
class HeadlessView : public View {
public:
    explicit HeadlessView(Size frameSize) : frameSize_(frameSize) {}
    Size frameSize() const override { return frameSize_; }

private:
    Size frameSize_;
};

}  // namespace engine
