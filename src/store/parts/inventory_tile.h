#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/pictures/nine_slice.h"
#include "engine/widgets/menu_item.h"
#include "widgets/kit/quobi_label.h"

// One kind of thing that the player owns: its picture in a circle, a badge with the count, and a button, which is grey
// when none is left.
class InventoryTile : public engine::Node {
public:
    struct Look {
        engine::Ref<engine::Sprite> ground;
        engine::Ref<engine::Sprite> circle;
        engine::Ref<engine::Sprite> picture;
        engine::Ref<engine::Sprite> badge;
        const char* breadcrumb;  // for the crash reporter, when the server's picture comes
    };
    struct Item {
        std::string amount;  // as the server wrote it
        std::string pictureAddress;
        // With it the button reads "Use". Without, it only shows the count, and the badge waits for the picture.
        std::function<void()> use;
    };
    InventoryTile(const Look& look, const Item& item);

private:
    void addButton(engine::Vec2 position);
    void useButtonCallback();
    void updateScrollView();
    void showCount();

    std::int64_t count_;
    std::function<void()> use_;
    engine::Ref<engine::Node> badge_;
    engine::Ref<QuobiLabel> countLabel_;
    engine::Ref<engine::MenuItem> button_;
    engine::Ref<QuobiLabel> caption_;
};
