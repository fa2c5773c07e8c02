#pragma once

#include <string>

#include "controller/screens/menus.h"
#include "widgets/kit.h"

class RoundPicture;

namespace lobby {

// The local player's portrait on the road, with name and trophies. It is visible on all three pages of the lobby. A tap
// opens the player's profile. Call `initPlayerHolder` before any other function.
class OwnPortrait {
public:
    explicit OwnPortrait(engine::Node& layer);
    ~OwnPortrait();

    // Replaces the portrait with a new one, which is hidden at first.
    void initPlayerHolder();

    void showOnGameSelectionPage();
    void showOnMatchMakingPage();
    // During the bidding, the portrait is placed lower and the trophies are hidden.
    void setMainPlayerHolderPosition(bool bidding);
    void hideLabels();
    void setTrophiesVisible(bool shown);

    // setVisible(false) hides the portrait, for example while a profile is open. showMainPlayerHolder() shows it again.
    // The trophies stay hidden during the bidding and in games that are not public.
    void setVisible(bool shown);
    void showMainPlayerHolder(MenuType page);

    // Update the displayed data. refreshPlayerAvatar() also shows the portrait, unless setVisible(false) has hidden it.
    void refreshPlayerAvatar(MenuType page);
    void refreshName();
    void refreshTrophies();

    // Sets the id that the table uses for the local player, and updates the picture.
    void setPlayerId(const std::string& playerId);
    void updateAvatarForID(const std::string& playerId);

private:
    void placeLabels();
    void profileButtonSelector();

    engine::Node& layer_;
    engine::Ref<engine::Node> rootNode_;
    engine::Ref<engine::MenuItem> avatarButton_;
    engine::Ref<RoundPicture> picture_;
    engine::Ref<QuobiLabel> nameLabel_;
    engine::Ref<QuobiLabel> trophiesLabel_;
    engine::Ref<engine::Sprite> trophyIcon_;
    std::string playerId_;
    bool isPortraitShown_ = true;
};

}  // namespace lobby
