#pragma once

#include "engine/scene/node.h"

// Pages that stay where their owner puts them: it lays nothing out, and no touch turns them.
class PageViewExtension : public engine::Node {
public:
    static engine::Ref<PageViewExtension> createExtension() { return engine::create<PageViewExtension>(); }

    void addPage(engine::Ref<engine::Node> page) { addChild(std::move(page)); }
    // Upwards.
    void movePages(float delta) {
        for (const auto& page : children()) page->setY(page->y() + delta);
    }
};
