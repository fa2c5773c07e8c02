#pragma once

#include "engine/engine.h"

// Pages that stay where their owner puts them. It has the steps by which a page view lays its pages out and turns them,
// with all their movement switched off.
class PageViewExtension : public engine::Node {
public:
    static engine::Ref<PageViewExtension> createExtension() { return engine::create<PageViewExtension>(); }

    void addPage(engine::Ref<engine::Node> page) { addChild(std::move(page)); }
    // Upwards.
    void movePages(float delta) {
        for (const auto& page : children()) page->setY(page->y() + delta);
    }

    void handleMoveLogic(const engine::Touch& touch) { scrollPages(touch.location().y - touch.previous().y); }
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
