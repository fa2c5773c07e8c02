#pragma once

#include <string>

#include "engine/pictures/sprite.h"
#include "engine/scene/color_layer.h"
#include "engine/widgets/menu_item.h"
#include "widgets/kit/quobi_label.h"

// A bar with a yellow title, as wide as the screen. Its position is its lower left corner.
//
//     auto bar = put(*this, create<TitleBar>("ALERTS"), TitleBar::positionAtTopOfScreen());
class TitleBar : public engine::ColorLayer {
public:
    static constexpr float kHeight = 67;
    static constexpr float kGapBelow = 7;  // distance to the box of the panel
    // If the screen has a notch, the position is below it.
    static engine::Vec2 positionAtTopOfScreen();

    explicit TitleBar(const std::string& title = "");

    // Scales a long title down, so that `sideMargin` stays free at both ends of the bar, for example for a button.
    void setTitle(const std::string& title, float sideMargin = kHeight);
    engine::Sprite& background() const { return *background_; }

private:
    engine::Ref<engine::Sprite> background_;
    engine::Ref<QuobiLabel> titleLabel_;
    engine::Ref<engine::MenuItem> closeButton_;

public:  // The rest of this class is unused so far, but kept for later features.
    // Adds a close button at the right end. Does nothing if the bar already has a close button.
    void showCloseButton(engine::MenuItem::Handler onTapped);
};
