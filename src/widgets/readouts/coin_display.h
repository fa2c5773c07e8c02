#pragma once

#include <cstdint>
#include <string>

#include "engine/pictures/sprite.h"
#include "engine/widgets/menu_item.h"
#include "widgets/kit/quobi_label.h"

// Shows a number of coins. In a menu, it is also a button.
//
//     coinDisplay_ = create<CoinDisplay>(CoinDisplay::Style::Lobby, Size{200, 0}, [this] { openStore(); });
//     coinDisplay_->refresh();
class CoinDisplay : public engine::MenuItem {
public:
    enum class Style { Lobby, Profile, Result };

    // If the height in `size` is 0, the display is as high as its background picture.
    CoinDisplay(Style style, engine::Size size, Handler onTapped = {});

    // Shows how many coins the player has.
    void refresh();
    // Shows `text`. Uses `amount` only to choose the font size.
    void show(const std::string& text, std::int64_t amount);

    // Returns the position of the coin icon in world coordinates.
    engine::Vec2 coinWorldPosition() const { return toWorld(coinIcon_->position()); }

private:
    Style style_;
    engine::Ref<engine::Sprite> coinIcon_;
    engine::Ref<QuobiLabel> amountLabel_;
    float maxLabelWidth_ = 0;
};
