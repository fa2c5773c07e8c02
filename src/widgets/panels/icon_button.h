#pragma once

#include <string>

#include "engine/widgets/menu_item.h"
#include "widgets/kit/style.h"

// A stretched button with an icon, a dividing line and a caption. Outside a menu it is only a picture of one.
//
//     create<IconButton>(IconButton::Look{.picture = "party_sharebtn.png", .icon = "party_shareicon.png",
//                                         .divider = "party_shareline.png", .width = 190},
//                        "SHARE", [this] { share(); });
class IconButton : public engine::MenuItem {
public:
    struct Look {
        // Frames of the sheets.
        const char* picture;
        const char* icon;
        const char* divider;
        float width;
        float iconGap = 20;           // from the left edge to the icon
        float dividerGap = 10;        // from the icon to the line
        bool captionCentred = false;  // on the button, else it follows the line
        const char* font = fonts::kMedium;
        float fontSize = 24;
        engine::Color color = engine::colors::white;
    };

    IconButton(const Look& look, const std::string& caption, Handler whenTapped = {});
};
