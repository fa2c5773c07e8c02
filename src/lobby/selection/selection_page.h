#pragma once

#include <memory>

#include "lobby/selection/energy_flight.h"
#include "widgets/kit.h"

namespace lobby {

// The first page: the title, the ways into a game, and the buttons to everything around the game. Its nodes are there
// from `showGameSelection` until `takeDown`; without them every operation does nothing.
class SelectionPage {
public:
    // Asks a guest for a name, until this installation has had one answer.
    static void askNewGuestForName();

    explicit SelectionPage(engine::Node& layer);
    ~SelectionPage();

    // Builds it anew, with its entrance.
    void showGameSelection();
    void hide();
    void showAgain();
    void takeDown();
    bool isBuilt() const { return parts_ != nullptr; }
    bool isShown() const;
    bool isAtRest() const { return isShown() && !energyFlight_.isUnderWay(); }
    bool wasEverBuilt() const { return wasEverBuilt_; }

    void updateChips();
    void refreshFromGameConfig();
    void showFBButton(bool loggedIn);
    void removeTouchDisableLayer() { energyFlight_.removeTouchDisableLayer(); }

    void deselectMenuItems(int tag, bool pressed);
    void showAlertExcalmation(bool shown);
    void configureRewardsButtons(bool video, bool freeEnergy);
    void enableRewardedVideoButton();

    void updateTournamentButton();
    void updateTournamentPromoButton();
    void updateRelearningButton();
    void AnimateHTHButton(bool show);
    void disableEnableHTHButton(bool enabled);
    void stopHTHButtonsAvatars();

private:
    struct Parts;

    void addTopMenu();
    void arrangeLeftButtons();
    void addPlayMenu();
    void showLoginLook(bool loggedIn);
    void playButtonSelector();
    void partyModeButtonSelector();
    void animateEnergyForPlay();

    engine::Node& layer_;
    std::unique_ptr<Parts> parts_;
    EnergyFlight energyFlight_;
    bool wasEverBuilt_ = false;
};

}  // namespace lobby
