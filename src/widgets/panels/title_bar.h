#pragma once

#include <string>

#include "engine/pictures/sprite.h"
#include "engine/scene/color_layer.h"
#include "engine/widgets/menu_item.h"
#include "widgets/kit/quobi_label.h"

// The strip with a yellow title, as wide as the screen and placed by its lower left corner:
//
//     auto bar = put(*this, create<TitleBar>("ALERTS"), TitleBar::topOfScreen());
class TitleBar : public engine::ColorLayer {
public:
    static constexpr float kHeight = 67;
    static constexpr float kGapBelow = 7;  // to a panel's box
    // Its place right under the notch.
    static engine::Vec2 topOfScreen();

    explicit TitleBar(const std::string& title = "");

    // A long one is scaled down, to leave room at either end: for a button, or for what else lies there.
    void setTitle(const std::string& title, float roomAtEnds = kHeight);
    engine::Sprite& background() const { return *background_; }

private:
    engine::Ref<engine::Sprite> background_;
    engine::Ref<QuobiLabel> title_;
    engine::Ref<engine::MenuItem> closeButton_;

public:  // Spare: nothing calls these.
    // At its right end. Asking again adds no second one.
    void showCloseButton(engine::MenuItem::Handler whenTapped);
};
