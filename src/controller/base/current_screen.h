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

// How far the lobby has led the player. The controller only keeps it.
enum class YarvelGlobalState {
    Initial,
    GuestLogin,
    GameSelection,
    MatchMaking = 4,
    ScrollingToBidding,
    Bidding,  // the only state in which bids count
    BiddingAfterResync,
    FinalCategories,
};

// The screen's edges that the device covers, in points.
struct SafeArea {
    float top = 0;
    float bottom = 0;
    float left = 0;
    float right = 0;
};

namespace roles {

// What is on the stage, how to make more of it, and what the scenes leave with the controller for each other.
class CurrentScreen {
public:
    explicit CurrentScreen(ScreenFactory factory);
    ~CurrentScreen();

    const ScreenFactory& factory() const { return *factory_; }

    // Each is null unless that scene runs: if (auto* lobby = screen_.runningLobby()) lobby->updateChips();
    // Neither the lobby nor a game counts once another scene waits to take its place: what it is told would be lost.
    static LobbyScreen* runningLobby();
    static PlayScreen* runningPlay();
    static SplashScreen* runningSplash();
    static engine::Node* mainLayer();  // of whichever scene runs
    static RunningScene getCurrentRunningScene();
    static MenuType getCurrentMenuOfParallax();

    // For the lobby, when it runs; the first and the last one also for the result screen.
    static void updateChips();
    static void refreshMineAvatar();
    static void refreshUIWithConfig();
    static void UnselectMenuItems(int tag, bool pressed);
    static void unselectAllMenuItems();

    void setHandler(CallBackHandler* handler);
    CallBackHandler* currentHandler() const { return currentHandler_.get(); }  // may be null
    void updateUIOnNetworkEvent(const YarvelAnimations& event) const;

    void setGlobalState(YarvelGlobalState state) { globalState_ = state; }
    YarvelGlobalState getGlobalState() const { return globalState_; }
    void setCloudAnimation(bool animating) { cloudsAnimating_ = animating; }
    bool isCloudsAnimating() const { return cloudsAnimating_; }
    SafeArea getSafeArea() const { return safeArea_; }

    // Whether the play scene shows a sponsor's pictures.
    void setCloudsThemeApplied(bool applied) { cloudsThemeApplied_ = applied; }
    bool isCloudsThemeApplied() const { return cloudsThemeApplied_; }
    void setBackgroundThemeApplied(bool applied) { backgroundThemeApplied_ = applied; }
    bool isBackgroundThemeApplied() const { return backgroundThemeApplied_; }

private:
    const std::unique_ptr<const ScreenFactory> factory_;
    engine::Weak<CallBackHandler> currentHandler_;
    YarvelGlobalState globalState_ = YarvelGlobalState::Initial;
    SafeArea safeArea_;
    bool cloudsAnimating_ = false;
    bool cloudsThemeApplied_ = false;
    bool backgroundThemeApplied_ = false;

public:  // Spare: nothing calls these.
    void setSafeArea(float left, float top, float right, float bottom);
};

}  // namespace roles
