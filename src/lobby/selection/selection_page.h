#pragma once

#include <memory>

#include "lobby/selection/energy_flight.h"
#include "widgets/kit.h"

namespace lobby {

// The first page: the title, the buttons that start a game, and the buttons for everything else. Its nodes exist from
// `showGameSelection` until `removeNodes`. Without them, all functions do nothing.
class SelectionPage {
public:
    // Asks a guest for a name, unless this was already answered on this device.
    static void askNewGuestForName();

    explicit SelectionPage(engine::Node& layer);
    ~SelectionPage();

    // Creates the page anew, and animates its buttons.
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
