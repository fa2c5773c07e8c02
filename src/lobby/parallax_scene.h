#pragma once

#include <string>

#include "controller/screens/scenes.h"
#include "lobby/flow/lobby_exit.h"
#include "lobby/flow/lobby_pages.h"
#include "lobby/flow/lobby_table.h"

// The lobby. In front of a scrolling background, it has three pages: choosing a game, waiting for the players, and
// bidding. This class owns the widgets and the three flows that control them, and forwards the controller's calls to
// them. Each instance is shown only once. Main thread only.
class ParallaxScene : public engine::Layer, public LobbyScreen {
public:
    static engine::Ref<engine::Scene> createScene();

    ParallaxScene();

    void enter() override;
    void leave() override;
    void update(float seconds) override { pages_.travel(seconds); }

    // Switching between the pages.
    void scrollToMenu(MenuType menu) override { pages_.scrollToMenu(menu); }
    MenuType getCurrentMenu() const override { return travel_.currentMenu; }
    bool isAtRest() const override { return parts_.selection.isAtRest(); }
    void resetBackToGameSelection() override { pages_.resetBackToGameSelection(); }
    void removeResult() override { pages_.removeResult(); }
    void animateOutTransitionalClouds() override { parts_.world.animateOutTransitionalClouds(); }

    // Events of the table.
    void startGame(bool showNow) override { table_.startGame(showNow); }
    void updateUIOnNetworkEvent(const YarvelAnimations& event) override { table_.applyAnimatedMoves(event); }
    void reSyncGame() override { table_.reSyncGame(); }

    // Changes of the players' data.
    void updateChips() override { pages_.updateChips(); }
    void refreshPlayerAvatar() override { pages_.refreshPlayerAvatar(); }
    void showMainPlayerHolder() override { parts_.ownSeat.showMainPlayerHolder(travel_.currentMenu); }
    void updateAvatarForID(const std::string& playerId) override;
    void updateParallaxPageView(const std::string& playerId, const std::string& picturePath,
                                const std::string& pictureUrl) override;
    void activatePlayer(const std::string& playerId) override;

    // The game selection page.
    void refreshFromGameConfig() override { parts_.selection.refreshFromGameConfig(); }
    void removeTouchDisableLayer() override { parts_.selection.removeTouchDisableLayer(); }
    void showFBButton(bool loggedIn) override { parts_.selection.showFBButton(loggedIn); }
    void deselectMenuItems(int tag, bool pressed) override { parts_.selection.deselectMenuItems(tag, pressed); }
    void showAlertExcalmation(bool show) override { parts_.selection.showAlertExcalmation(show); }
    void configureRewardsButtons(bool video, bool freeEnergy) override;
    void enableRewardedVideoButton() override { parts_.selection.enableRewardedVideoButton(); }
    void updateTournamentButton() override { parts_.selection.updateTournamentButton(); }
    void updateTournamentPromoButton() override { parts_.selection.updateTournamentPromoButton(); }
    void updateRelearningButton() override { parts_.selection.updateRelearningButton(); }
    void AnimateHTHButton(bool show) override { parts_.selection.AnimateHTHButton(show); }
    void disableEnableHTHButton(bool enabled) override { parts_.selection.disableEnableHTHButton(enabled); }

    // The party room page.
    void updatePartyName(const std::string& name) override;
    void updatePartyStartTime(const std::string& seconds) override;
    void unschedulePartyTimer() override { parts_.party.unschedulePartyTimer(); }
    void setNearbyCheckBox(bool ticked) override;
    void animateChatButton() override;
    void turnChatExcalmationOff() override;
    void onShareClosed() override;

    // Elements in front of all pages.
    void showAchievementUnlocked(const AchievementsInfoStruct& achievement) override;
    void showWebView(const std::string& url) override;
    void notifyTournamentRegistration(const std::string& text) override;
    void notifyVcardInfoToWebView(const std::string& text) override;
    void settingsStatusChangedFor(const std::string&) override {}

private:
    void seatsReachedBottom();
    int countActivePlayers() const;

    lobby::Components parts_;
    lobby::Travel travel_;
    lobby::LobbyPages pages_{parts_, travel_};
    lobby::LobbyTable table_{parts_, travel_, pages_};
    lobby::LobbyExit exit_{travel_, pages_};

public:  // The rest of this class is unused so far, but kept for later features.
    void showBiddingTutorial() { parts_.bidding.showBiddingTutorial(); }
};
