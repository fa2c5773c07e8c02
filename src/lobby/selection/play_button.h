#pragma once

#include "widgets/kit.h"

namespace lobby {

// One of the two large buttons that start a game. A badge shows how much energy the game costs.
class PlayButton : public engine::MenuItem {
public:
    enum class Kind { Public, Party };

    PlayButton(Kind kind, Handler whenTapped);

    void refreshFromGameConfig();
    // Returns the point to which the energy bolts fly.
    engine::Vec2 iconInWorld() const { return badge_->toWorld(energyIcon_->position()); }

private:
    Kind kind_;
    engine::Ref<engine::Node> badge_;
    engine::Ref<QuobiLabel> energyLabel_;
    engine::Ref<engine::Sprite> energyIcon_;
};

}  // namespace lobby
