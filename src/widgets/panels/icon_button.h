#pragma once

#include <string>

#include "engine/widgets/menu_item.h"
#include "widgets/kit/style.h"

// A button with an icon, a dividing line and a caption. It reacts to taps only if it is in a menu.
//
//     create<IconButton>(IconButton::Style{.backgroundFrameName = "party_sharebtn.png",
//                                          .iconFrameName = "party_shareicon.png",
//                                          .dividerFrameName = "party_shareline.png",
//                                          .width = 190},
//                        "SHARE", [this] { share(); });
class IconButton : public engine::MenuItem {
public:
    struct Style {
        const char* backgroundFrameName;
        const char* iconFrameName;
        const char* dividerFrameName;
        float width;
        float iconGap = 20;              // between the left edge and the icon
        float dividerGap = 10;           // between the icon and the dividing line
        bool isCaptionCentered = false;  // otherwise it begins next to the dividing line
        const char* font = fonts::kMedium;
        float fontSize = 24;
        engine::Color color = engine::colors::white;
    };

    IconButton(const Style& style, const std::string& caption, Handler onTapped = {});
};
