#pragma once

#include <memory>

#include "lobby/selection/energy_animation.h"
#include "widgets/kit.h"

namespace lobby {

// The first page of the lobby: the title, the buttons that start a game, and the buttons for everything else.
// `showGameSelection` creates the page's nodes, and `removeNodes` removes them. The functions that update the page do
// nothing while there are no nodes.
class GameSelectionPage {
public:
    // Opens the name dialog for a guest once the player is free, unless a guest has already closed it on this device.
    static void askNewGuestForName();

    explicit GameSelectionPage(engine::Node& layer);
    ~GameSelectionPage();

    // Creates the page anew.
    void showGameSelection();
    void hide();
    void showAgain();
    void removeNodes();
    bool isBuilt() const { return pageNodes_ != nullptr; }
    bool isShown() const;
    bool isIdle() const { return isShown() && !energyAnimation_.isRunning(); }
    bool wasEverBuilt() const { return wasEverBuilt_; }

    void updateChips();
    void refreshFromGameConfig();
    void showFBButton(bool loggedIn);
    void removeTouchDisableLayer() { energyAnimation_.removeTouchDisableLayer(); }

    void deselectMenuItems(int tag, bool pressed);
    void showAlertExcalmation(bool shown);
    void configureRewardsButtons(bool video, bool freeEnergy);
    void enableRewardedVideoButton();

    void updateTournamentButton();
    void updateTournamentPromoButton();
    void updateRelearningButton();
    void AnimateHTHButton(bool show);
    void disableEnableHTHButton(bool enabled);
    void stopFriendSlideshow();

private:
    struct PageNodes;

    void addTopMenu();
    void arrangeLeftButtons();
    void addPlayMenu();
    void showLoginState(bool loggedIn);
    void playButtonSelector();
    void partyModeButtonSelector();
    void animateEnergyForPlay();

    engine::Node& layer_;
    std::unique_ptr<PageNodes> pageNodes_;
    EnergyAnimation energyAnimation_;
    bool wasEverBuilt_ = false;
};

}  // namespace lobby
