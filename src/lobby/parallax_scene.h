#pragma once

#include <string>

#include "controller/screens/scenes.h"
#include "lobby/flow/lobby_back_navigation.h"
#include "lobby/flow/lobby_pages.h"
#include "lobby/flow/lobby_table_flow.h"

// The lobby. In front of a scrolling background, it has three pages: choosing a game, waiting for the players, and
// bidding. This class owns the widgets and the three flows that control them, and forwards the controller's calls to
// them. Each instance is shown only once. Main thread only.
class ParallaxScene : public engine::Layer, public LobbyScreen {
public:
    static engine::Ref<engine::Scene> createScene();

    ParallaxScene();

    void onEnterStage() override;
    void onLeaveStage() override;
    void update(float seconds) override { pages_.updateScroll(seconds); }

    // The pages and the transitions between them.
    void scrollToMenu(MenuType menu) override { pages_.scrollToMenu(menu); }
    MenuType getCurrentMenu() const override { return scrollState_.currentMenu; }
    bool isIdleAtGameSelection() const override { return lobbyWidgets_.selection.isIdle(); }
    void resetBackToGameSelection() override { pages_.resetBackToGameSelection(); }
    void removeResultScreen() override { pages_.removeResultLayer(); }
    void animateOutTransitionalClouds() override { lobbyWidgets_.scenery.animateOutTransitionalClouds(); }

    // The table.
    void startGame(bool showNow) override { tableFlow_.startGame(showNow); }
    void updateUIOnNetworkEvent(const YarvelAnimations& event) override { tableFlow_.applyAnimatedMoves(event); }
    void reSyncGame() override { tableFlow_.reSyncGame(); }

    // The players.
    void updateChips() override { pages_.updateChips(); }
    void refreshPlayerAvatar() override { pages_.refreshPlayerAvatar(); }
    void showMainPlayerHolder() override { lobbyWidgets_.ownPortrait.showMainPlayerHolder(scrollState_.currentMenu); }
    void updateAvatarForID(const std::string& playerId) override;
    void updateParallaxPageView(const std::string& playerId, const std::string& picturePath,
                                const std::string& pictureUrl) override;
    void activatePlayer(const std::string& playerId) override;

    // The game selection page.
    void refreshFromGameConfig() override { lobbyWidgets_.selection.refreshFromGameConfig(); }
    void removeTouchDisableLayer() override { lobbyWidgets_.selection.removeTouchDisableLayer(); }
    void showFBButton(bool loggedIn) override { lobbyWidgets_.selection.showFBButton(loggedIn); }
    void deselectMenuItems(int tag, bool pressed) override { lobbyWidgets_.selection.deselectMenuItems(tag, pressed); }
    void showAlertExcalmation(bool show) override { lobbyWidgets_.selection.showAlertExcalmation(show); }
    void configureRewardsButtons(bool video, bool freeEnergy) override;
    void enableRewardedVideoButton() override { lobbyWidgets_.selection.enableRewardedVideoButton(); }
    void updateTournamentButton() override { lobbyWidgets_.selection.updateTournamentButton(); }
    void updateTournamentPromoButton() override { lobbyWidgets_.selection.updateTournamentPromoButton(); }
    void updateRelearningButton() override { lobbyWidgets_.selection.updateRelearningButton(); }
    void AnimateHTHButton(bool show) override { lobbyWidgets_.selection.AnimateHTHButton(show); }
    void disableEnableHTHButton(bool enabled) override { lobbyWidgets_.selection.disableEnableHTHButton(enabled); }

    // The party room page.
    void updatePartyName(const std::string& name) override;
    void updatePartyStartTime(const std::string& seconds) override;
    void unschedulePartyTimer() override { lobbyWidgets_.party.unschedulePartyTimer(); }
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
    void onOpponentSlotHidden();
    int countActivePlayers() const;

    lobby::LobbyWidgets lobbyWidgets_;
    lobby::ScrollState scrollState_;
    lobby::LobbyPages pages_{lobbyWidgets_, scrollState_};
    lobby::LobbyTableFlow tableFlow_{lobbyWidgets_, scrollState_, pages_};
    lobby::LobbyBackNavigation backNavigation_{scrollState_, pages_};

public:  // The rest of this class is unused so far, but kept for later features.
    void showBiddingTutorial() { lobbyWidgets_.bidding.showBiddingTutorial(); }
};
