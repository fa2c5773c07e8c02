#pragma once

#include <string>

#include "controller/screens/menus.h"
#include "controller/screens/screen.h"
#include "table/call_back_handler.h"

// The interfaces of the main layers of the three scenes. CurrentScreen finds the running one.

class YarvelPageView;

// When the lobby or the play scene is ready, it calls CurrentScreen::setHandler and then notifies Navigation. When it
// is removed, it calls setHandler(nullptr).
class LobbyScreen : public Screen, public CallBackHandler {
public:
    virtual void scrollToMenu(MenuType menu) = 0;
    virtual MenuType getCurrentMenu() const = 0;
    bool isGameSeletionMenu() const { return getCurrentMenu() == MenuType::GameSelection; }
    virtual bool isIdleAtGameSelection() const = 0;  // the game selection is shown, and no energy animation is running
    virtual void startGame(bool showNow) = 0;
    virtual void resetBackToGameSelection() = 0;
    virtual void removeResultScreen() = 0;  // does nothing if the lobby shows no result screen
    virtual void animateOutTransitionalClouds() = 0;
    virtual void removeTouchDisableLayer() = 0;

    virtual void updateChips() = 0;
    virtual void refreshPlayerAvatar() = 0;
    virtual void updateParallaxPageView(const std::string& playerId, const std::string& picturePath,
                                        const std::string& pictureUrl) = 0;

    virtual void refreshFromGameConfig() = 0;
    virtual void deselectMenuItems(int tag, bool pressed) = 0;
    virtual void showFBButton(bool loggedIn) = 0;
    virtual void configureRewardsButtons(bool rewardedVideo, bool freeEnergy) = 0;
    virtual void enableRewardedVideoButton() = 0;
    virtual void updateTournamentButton() = 0;
    virtual void updateTournamentPromoButton() = 0;
    virtual void updateRelearningButton() = 0;
    virtual void AnimateHTHButton(bool show) = 0;
    virtual void disableEnableHTHButton(bool enabled) = 0;
    virtual void showAlertExcalmation(bool show) = 0;

    virtual void updatePartyName(const std::string& name) = 0;
    virtual void updatePartyStartTime(const std::string& seconds) = 0;
    virtual void unschedulePartyTimer() = 0;
    virtual void setNearbyCheckBox(bool ticked) = 0;  // changes the check box in the party room, if it exists
    virtual void animateChatButton() = 0;
    virtual void turnChatExcalmationOff() = 0;
    virtual void onShareClosed() = 0;

    // These pass the text to the open web page.
    virtual void notifyTournamentRegistration(const std::string& text) = 0;
    virtual void notifyVcardInfoToWebView(const std::string& text) = 0;
};

class PlayScreen : public Screen, public CallBackHandler {
public:
    virtual int getCurrentMenu() const = 0;  // returns 1 for a question, 2 for its feedback, 3 for the result screen
    virtual void resetButtons() = 0;
    virtual void createElementsIfMissing() = 0;
    virtual void showOrHideOffLineLayer(bool show) = 0;
    virtual void animateInTransitionalClouds(double seconds) = 0;

    virtual void refreshPlayerAvatar() = 0;
    virtual void updateGamePlayPageView(const std::string& playerId, const std::string& picturePath,
                                        const std::string& pictureUrl) = 0;
    virtual void addEmoticonChatToPageView(const std::string& playerId, const std::string& emoticon) = 0;
    virtual void addPowerUpUsedToPageView(const std::string& playerId, const std::string& powerUp) = 0;
    virtual YarvelPageView* getYarvelPageViewInstance() = 0;

    // These concern the result screen, which covers the scene at the end of a game.
    virtual bool isResultShown() const = 0;
    virtual bool isRankingVisible() const = 0;  // false while a treasure chest covers the ranking
    virtual void updateChips() = 0;
    virtual void deselectResultMenuItems(int tag, bool pressed) = 0;
    virtual void onShareClosed() = 0;
};

class SplashScreen : public Screen {
public:
    virtual void switchScene() = 0;  // called when the configuration has arrived
};
