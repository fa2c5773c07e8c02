#pragma once

#include <string>

#include "controller/screens/menus.h"
#include "widgets/kit.h"

class RoundPicture;

namespace lobby {

// The player's own portrait on the road, with name and trophies; a tap opens the profile. It stands on all three
// pages. Call `initPlayerHolder` before anything else.
class OwnSeat {
public:
    explicit OwnSeat(engine::Node& layer);
    ~OwnSeat();

    // A new one, hidden, in front of all that is on the road by now.
    void initPlayerHolder();

    void showOnGameSelection();
    void showOnMatchMaking();
    // While bidding it sinks into the road, and the trophies go.
    void setMainPlayerHolderPosition(bool bidding);
    void hideLabels();
    void showTrophies(bool shown);

    // It makes way for a profile, and `showMainPlayerHolder` brings it back as that page has it.
    void setShown(bool shown);
    void showMainPlayerHolder(MenuType page);

    // From the controller.
    void refreshPlayerAvatar(MenuType page);
    void refreshName();
    void refreshTrophies();

    // As the table names the player.
    void sitDown(const std::string& playerId);
    void updateAvatarForID(const std::string& playerId);

private:
    void placeLabels();
    void profileButtonSelector();

    engine::Node& layer_;
    engine::Ref<engine::Node> holder_;
    engine::Ref<engine::MenuItem> avatarButton_;
    engine::Ref<RoundPicture> picture_;
    engine::Ref<QuobiLabel> nameLabel_;
    engine::Ref<QuobiLabel> valueLabel_;
    engine::Ref<engine::Sprite> trophy_;
    std::string playerId_;
    bool mainPlayerHolderShown_ = true;
};

}  // namespace lobby
