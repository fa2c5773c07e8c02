#pragma once

#include <map>

#include "widgets/kit.h"

namespace lobby {

// The buttons on the road: share, alerts and achievements. The leaderboard button exists, but is hidden.
class BottomMenu : public engine::Menu {
public:
    BottomMenu();

    // Sets whether the button with this tag looks pressed. A button looks pressed while its panel is open.
    void deselectMenuItems(int tag, bool pressed);
    void showAlertExcalmation(bool shown) { alertMark_->setVisible(shown); }

private:
    struct ButtonEntry {
        engine::Ref<engine::MenuItem> button;
        const char* pictureName;  // without the file extension
    };

    engine::MenuItem& add(int tag, const char* picture, float x, engine::MenuItem::Handler onTapped);
    void alertButtonSelector();

    std::map<int, ButtonEntry> buttonsByTag_;
    engine::Ref<engine::Sprite> alertMark_;
};

}  // namespace lobby
