/*
 * Finds the screen that is currently running and forwards updates to it. Each lookup asks the
 * engine again instead of keeping a pointer, and returns null if that screen is not running, so an
 * update for an absent screen is dropped. The object also keeps the screen factory, the handler
 * for network events and the safe area.
 */
#include "controller/base/current_screen.h"

#include "controller/screens/scenes.h"
#include "controller/screens/screen_factory.h"
#include "engine/scene/director.h"

namespace roles {
namespace {

template <typename Screen>
Screen* findScreenUnlessReplaced() {
    // Once a scene is waiting to take over, the old screen counts as gone, so updates no longer
    // reach it.
    return engine::director().hasPendingScene() ? nullptr : engine::mainLayer<Screen>();
}

}  // namespace

CurrentScreen::CurrentScreen(ScreenFactory factory) : factory_(std::make_unique<ScreenFactory>(std::move(factory))) {}

// Defined here because deleting the factory through std::unique_ptr needs the complete
// ScreenFactory type.
CurrentScreen::~CurrentScreen() = default;

LobbyScreen* CurrentScreen::runningLobby() { return findScreenUnlessReplaced<LobbyScreen>(); }
PlayScreen* CurrentScreen::runningPlay() { return findScreenUnlessReplaced<PlayScreen>(); }
// Unlike the two lookups above, this one still finds the splash screen while its successor is
// pending.
SplashScreen* CurrentScreen::runningSplash() { return engine::mainLayer<SplashScreen>(); }
engine::Node* CurrentScreen::mainLayer() { return engine::mainLayer(); }

RunningScene CurrentScreen::getCurrentRunningScene() {
    if (runningLobby()) return RunningScene::Lobby;
    // Other also covers a pending scene change, when both lookups return null.
    return runningPlay() ? RunningScene::Play : RunningScene::Other;
}

MenuType CurrentScreen::getCurrentMenuOfParallax() {
    const LobbyScreen* lobby = runningLobby();
    return lobby ? lobby->getCurrentMenu() : MenuType::None;
}

void CurrentScreen::updateChips() {
    if (auto* lobby = runningLobby()) lobby->updateChips();
    if (auto* play = runningPlay()) play->updateChips();
}

void CurrentScreen::refreshMineAvatar() {
    if (auto* lobby = runningLobby()) lobby->refreshPlayerAvatar();
}

void CurrentScreen::refreshUIWithConfig() {
    if (auto* lobby = runningLobby()) lobby->refreshFromGameConfig();
}

void CurrentScreen::UnselectMenuItems(int tag, bool pressed) {
    if (auto* lobby = runningLobby()) lobby->deselectMenuItems(tag, pressed);
    if (auto* play = runningPlay()) play->deselectResultMenuItems(tag, pressed);
}

void CurrentScreen::unselectAllMenuItems() {
    using namespace menu_tag;
    for (const int tag : {kAlerts, kLeaderboard, kAchievements, kShare}) UnselectMenuItems(tag, false);
}

void CurrentScreen::setHandler(CallBackHandler* handler) { sceneCallbackHandler_ = handler; }

void CurrentScreen::updateUIOnNetworkEvent(const YarvelAnimations& event) const {
    // Events that arrive while no handler is set are dropped.
    if (sceneCallbackHandler_) sceneCallbackHandler_->updateUIOnNetworkEvent(event);
}

void CurrentScreen::setSafeArea(float left, float top, float right, float bottom) {
    constexpr float kGapBelowNotch = 10;
    // The insets are listed as top, bottom, left, right, unlike the parameters. The gap is added
    // even without a notch: a top of 0 becomes 10, and 44 becomes 54.
    safeAreaInsets_ = {top + kGapBelowNotch, bottom, left, right};
}

}  // namespace roles
