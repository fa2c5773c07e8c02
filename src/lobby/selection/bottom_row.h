#pragma once

#include <map>

#include "widgets/kit.h"

namespace lobby {

// The buttons on the road: share, alerts and achievements. That of the leaderboard has its place, and stays hidden.
class BottomRow : public engine::Menu {
public:
    BottomRow();

    // A button, by its `menu_tag`, looks pressed while what it opens is open.
    void deselectMenuItems(int tag, bool pressed);
    void showAlertExcalmation(bool shown) { alertMark_->setVisible(shown); }

private:
    struct Entry {
        engine::Ref<engine::MenuItem> button;
        const char* picture;  // the frame's name without its ending
    };

    engine::MenuItem& add(int tag, const char* picture, float x, engine::MenuItem::Handler whenTapped);
    void alertButtonSelector();

    std::map<int, Entry> mainMenuItems_;
    engine::Ref<engine::Sprite> alertMark_;
};

}  // namespace lobby
