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
    struct Style {
        engine::Ref<engine::Sprite> background;
        engine::Ref<engine::Sprite> circle;
        engine::Ref<engine::Sprite> picture;
        engine::Ref<engine::Sprite> countBadge;
        const char* crashLogMessage;  // sent to the crash reporter when the download of the picture ends
    };
    struct OwnedItem {
        std::string amount;  // the text that the server has sent
        std::string pictureUrl;
        // Called when the player taps the button "Use". If it is empty, the button shows the count instead of "Use",
        // and the badge appears only after the picture from the server has been loaded.
        std::function<void()> onUse;
    };
    InventoryTile(const Style& style, const OwnedItem& ownedItem);

private:
    void addUseButton(engine::Vec2 position);
    void useButtonCallback();
    void updateScrollView();
    void updateCountLabels();

    std::int64_t itemCount_;
    std::function<void()> onUse_;
    engine::Ref<engine::Node> countBadge_;
    engine::Ref<QuobiLabel> countLabel_;
    engine::Ref<engine::MenuItem> useButton_;
    engine::Ref<QuobiLabel> useButtonLabel_;
};
