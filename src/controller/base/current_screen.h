#pragma once

#include <memory>

#include "controller/screens/menus.h"
#include "engine/core/object.h"

class CallBackHandler;
class LobbyScreen;
class PlayScreen;
class SplashScreen;
struct ScreenFactory;
struct YarvelAnimations;

namespace engine {
class Node;
}

enum class RunningScene { Lobby, Play, Other };

// The current step of the lobby, from the launch to the start of a game. The lobby sets this state; the controller only
// stores it.
enum class YarvelGlobalState {
    Initial,
    GuestLogin,
    GameSelection,
    MatchMaking = 4,
    ScrollingToBidding,
    Bidding,  // the only state in which the player can bid
    BiddingAfterResync,
    FinalCategories,
};

// The widths of the strips at the edges of the screen that the device may cover, for example with a notch. The values
// are in points.
struct SafeAreaInsets {
    float top = 0;
    float bottom = 0;
    float left = 0;
    float right = 0;
};

namespace roles {

// Finds the running scene, holds the factory that creates the screens, and stores values that the scenes share with
// each other.
class CurrentScreen {
public:
    explicit CurrentScreen(ScreenFactory factory);
    ~CurrentScreen();

    const ScreenFactory& factory() const { return *factory_; }

    // The first three functions return the main layer of their scene, or null if that scene is not running:
    //
    //     if (auto* lobby = screen_.runningLobby()) lobby->updateChips();
    //
    // runningLobby() and runningPlay() also return null if another scene will replace theirs in the next frame, because
    // changes to the old scene would be lost.
    static LobbyScreen* runningLobby();
    static PlayScreen* runningPlay();
    static SplashScreen* runningSplash();
    static engine::Node* mainLayer();  // main layer of any running scene
    static RunningScene getCurrentRunningScene();
    static MenuType getCurrentMenuOfParallax();

    // Update the lobby if it is running. updateChips() also updates the result screen of the play scene.
    static void updateChips();
    static void refreshMineAvatar();
    static void refreshUIWithConfig();
    static void UnselectMenuItems(int tag, bool pressed);
    static void unselectAllMenuItems();

    void setHandler(CallBackHandler* handler);
    // Returns null while no scene has set a handler, for example on the splash screen.
    CallBackHandler* currentHandler() const { return sceneCallbackHandler_.get(); }
    void updateUIOnNetworkEvent(const YarvelAnimations& event) const;

    void setGlobalState(YarvelGlobalState state) { lobbyState_ = state; }
    YarvelGlobalState getGlobalState() const { return lobbyState_; }
    void setCloudAnimation(bool animating) { areCloudsAnimating_ = animating; }
    bool isCloudsAnimating() const { return areCloudsAnimating_; }
    SafeAreaInsets getSafeArea() const { return safeAreaInsets_; }

    // Store whether the play scene shows the clouds and the background of a sponsor.
    void setHasSponsorClouds(bool hasClouds) { hasSponsorClouds_ = hasClouds; }
    bool hasSponsorClouds() const { return hasSponsorClouds_; }
    void setHasSponsorBackground(bool hasBackground) { hasSponsorBackground_ = hasBackground; }
    bool hasSponsorBackground() const { return hasSponsorBackground_; }

private:
    const std::unique_ptr<const ScreenFactory> factory_;
    engine::Weak<CallBackHandler> sceneCallbackHandler_;
    YarvelGlobalState lobbyState_ = YarvelGlobalState::Initial;
    SafeAreaInsets safeAreaInsets_;
    bool areCloudsAnimating_ = false;
    bool hasSponsorClouds_ = false;
    bool hasSponsorBackground_ = false;

public:  // The rest of this class is unused so far, but kept for later features.
    void setSafeArea(float left, float top, float right, float bottom);
};

}  // namespace roles
