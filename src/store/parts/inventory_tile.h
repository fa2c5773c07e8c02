#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/pictures/nine_slice.h"
#include "engine/widgets/menu_item.h"
#include "widgets/kit/quobi_label.h"

// Shows one kind of item that the player owns: its picture in a circle, a badge with the count, and a button. The
// button is grey if the count is 0.
class InventoryTile : public engine::Node {
public:
    struct Look {
        engine::Ref<engine::Sprite> ground;
        engine::Ref<engine::Sprite> circle;
        engine::Ref<engine::Sprite> picture;
        engine::Ref<engine::Sprite> badge;
        const char* breadcrumb;  // sent to the crash reporter when the picture from the server arrives
    };
    struct Item {
        std::string amount;  // the text that the server has sent
        std::string pictureAddress;
        // Called when the player taps the button "Use". If it is empty, the button shows the count instead of "Use",
        // and the badge appears only after the picture from the server has been loaded.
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
