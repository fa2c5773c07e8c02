/*
 * Keeps pages as child nodes and moves them vertically with `movePages`. The touch and layout
 * functions are connected to each other, but end in functions without effect.
 */
#pragma once

#include "engine/engine.h"

// A container for pages. Most of its functions do nothing.
class PageViewExtension : public engine::Node {
public:
    static engine::Ref<PageViewExtension> createExtension() { return engine::create<PageViewExtension>(); }

    void addPage(engine::Ref<engine::Node> page) { addChild(std::move(page)); }
    // Moves all pages up by `delta`.
    void movePages(float delta) {
        for (const auto& page : children()) page->setY(page->y() + delta);
    }

    // Passes on how far the finger has moved vertically: from 100 to 130 gives 30. `scrollPages`
    // ignores the value, so the pages stay in place.
    void handleMoveLogic(const engine::Touch& touch) { scrollPages(touch.location().y - touch.previousLocation().y); }
    void handleReleaseLogic(const engine::Touch&) {}
    bool scrollPages(float /*delta*/) { return true; }
    void scrollToPage(int /*index*/) {}
    void doLayout() {}
    void updateAllPagesPosition() {}
    void updateBoundaryPages() {}

    void setContentSize(engine::Size size) override {
        Node::setContentSize(size);
        onSizeChanged();
    }

private:
    void onSizeChanged() { doLayout(); }
};
