#pragma once

#include "widgets/kit.h"

namespace lobby {

// One of the two big buttons, with the energy that its game costs on a badge.
class PlayButton : public engine::MenuItem {
public:
    enum class Kind { Public, Party };

    PlayButton(Kind kind, Handler whenTapped);

    void refreshFromGameConfig();
    // Where the energy flies to.
    engine::Vec2 iconInWorld() const { return badge_->toWorld(energyIcon_->position()); }

private:
    Kind kind_;
    engine::Ref<engine::Node> badge_;
    engine::Ref<QuobiLabel> energyLabel_;
    engine::Ref<engine::Sprite> energyIcon_;
};

}  // namespace lobby
