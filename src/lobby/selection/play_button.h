#pragma once

#include "widgets/kit.h"

namespace lobby {

// One of the two large buttons that start a game. A badge shows how much energy the game costs.
class PlayButton : public engine::MenuItem {
public:
    enum class GameKind { Public, Party };

    PlayButton(GameKind kind, Handler onTapped);

    void refreshFromGameConfig();
    // Returns the point to which the energy bolts fly.
    engine::Vec2 energyIconWorldPosition() const { return energyBadge_->toWorld(energyIcon_->position()); }

private:
    GameKind gameKind_;
    engine::Ref<engine::Node> energyBadge_;
    engine::Ref<QuobiLabel> energyLabel_;
    engine::Ref<engine::Sprite> energyIcon_;
};

}  // namespace lobby
