#include "controller/flow/navigation.h"

#include "controller/economy/ads.h"
#include "controller/economy/inventory.h"
#include "controller/role_body.h"
#include "engine/scene/director.h"
#include "session/main_app.h"
#include "table/yarvel_game.h"

using engine::settings;

namespace roles {
namespace {

constexpr float kCurtainSeconds = 1;

void scrollToGameSelection() {
    if (auto* lobby = CurrentScreen::runningLobby()) lobby->scrollToMenu(MenuType::GameSelection);
}

}  // namespace

Navigation::Navigation(const Basics& basics, Inventory& inventory, Ads& ads)
    : Role(basics), inventory_(inventory), ads_(ads) {
    me_.SignalLoggedOut.connect([this] {
        lobbyGate_.clear();
        playGate_.clear();
    });
}

// Discards the callback for the play scene. If that scene was requested in the same frame, the lobby replaces it. The
// callback would then stay stored, and run when a later play scene opens.
void Navigation::openLobby(std::function<void()> onReady) {
    playGate_.clear();
    lobbyGate_.wait(std::move(onReady));
    engine::showScene(screen_.factory().lobby());
}

void Navigation::showGamePlayScene() {
    lobbyGate_.clear();
    engine::showScene(screen_.factory().play());
}

void Navigation::showParallaxScene(MenuType menu, std::function<void()> onReady) {
    if (auto* lobby = screen_.runningLobby()) {
        lobby->scrollToMenu(menu);
    } else {
        openLobby(std::move(onReady));
    }
    SignalLobbyShown();
}

void Navigation::showParallaxScene() {
    showParallaxScene(MenuType::GameSelection, [this] {
        if (table_.currentGame()) resyncScene();
    });
}

void Navigation::showGameSelection() {
    inventory_.askForNextEnergy();
    showParallaxScene(MenuType::GameSelection, scrollToGameSelection);
}

void Navigation::showLoginMenu() {
    showParallaxScene(MenuType::GameSelection, [] {
        scrollToGameSelection();
        g_mainApp->DoLoginMainApp();
    });
}

void Navigation::resyncScene() {
    if (CallBackHandler* handler = screen_.currentHandler()) handler->reSyncGame();
}

void Navigation::goBackToGameSelection() {
    // Resets the lobby before the table is cleared, because the lobby needs the table to know that the player was
    // waiting for a game.
    LobbyScreen* lobby = screen_.runningLobby();
    if (lobby) {
        lobby->removeResult();
        lobby->resetBackToGameSelection();
    }
    table_.clearCurrentGame();
    if (lobby) return;

    engine::Scene* scene = engine::director().runningScene();
    if (!scene || screen_.runningSplash()) return;
    const auto toLobby = [this] {
        // Discards the stored callback, because it may start the next game at the table that the player is leaving.
        lobbyGate_.clear();
        openLobby([this] { arriveAtGameSelection(); });
    };
    if (auto* play = screen_.runningPlay()) {
        play->animateInTransitionalClouds(kCurtainSeconds);
        scene->run(engine::sequence(engine::wait(kCurtainSeconds), engine::call(mainThread_.guard(toLobby))));
    } else {
        toLobby();
    }
}

void Navigation::arriveAtGameSelection() {
    if (auto* lobby = screen_.runningLobby()) {
        lobby->scrollToMenu(MenuType::GameSelection);
        lobby->updateTournamentButton();
        lobby->updateRelearningButton();
    }
    // If the player has accepted an invitation at the old table, the new table's description may have arrived before
    // this lobby has opened. The lobby then shows the new table.
    if (table_.currentGame()) return resyncScene();
    if (table_.seat().wish) OnJoinPublicTableSuccess();
}

void Navigation::goBackToGameSelectionAndPlayAgain() {
    LobbyScreen* lobby = screen_.runningLobby();
    if (!lobby) return openLobby([this] { playAgain(); });
    lobby->removeResult();
    lobbyGate_.clear();
    playAgain();
}

void Navigation::playAgain() {
    if (YarvelGame* game = model()) game->resetGameState();
    if (!me_.isLoggedIn()) {
        scrollToGameSelection();
        OnNetworkConnectivityChanged(me_.hasNetwork());
    } else if (auto* lobby = screen_.runningLobby()) {
        lobby->startGame(true);
        SignalPlaysAgain();
    }
}

void Navigation::OnJoinPublicTableSuccess() {
    auto* lobby = screen_.runningLobby();
    if (!lobby) return showGamePlayScene();
    // Closes an open web page, because the player may have joined the table by a link in another app.
    screen_.factory().closeWebView();
    lobby->startGame(false);
    dialogs_.removePartyDialog();
}

void Navigation::OnNetworkConnectivityChanged(bool connected) {
    const bool sceneRuns = engine::director().runningScene() != nullptr;
    dialogs_.removeInputDialog(POPUP_TYPE::NetworkRetry);  // the reason that the dialog shows may be outdated
    if (!connected) {
        if (!sceneRuns) return;
        showNetworkRetryDialog();
        if (me_.isLoggedIn()) g_mainApp->DoLogoutMainApp(false);
        return;
    }
    ads_.InitTapjoy();
    if (!sceneRuns && !g_mainApp->GetClientSettings().user.empty()) return showLoginMenu();
    g_mainApp->DoLoginMainApp();
}

bool Navigation::requireOnline() {
    if (me_.isOnline()) return true;
    showNetworkRetryDialog();
    return false;
}

void Navigation::showNetworkRetryDialog(const std::string& reason) {
    if (screen_.runningPlay()) return;
    askToRetry(reason, [this] { goBackToGameSelection(); });
}

void Navigation::showBlockingNetworkPopup() {
    askToRetry(kNoConnection, [this] { showBlockingNetworkPopup(); });
}

// On the splash screen, the button "Cancel" closes the program, because there is no other screen to return to.
void Navigation::askToRetry(const std::string& reason, std::function<void()> onCancel) {
    if (me_.isOnline() || dialogs_.isAsked(POPUP_TYPE::NetworkRetry)) return;
    const auto onAnswer = [this, onCancel = std::move(onCancel)](bool retry) {
        if (!retry) return screen_.runningSplash() ? engine::director().close() : onCancel();
        if (me_.isLoggedIn()) return;
        if (!me_.hasNetwork()) return showNetworkRetryDialog();
        g_mainApp->DoLoginMainApp();
    };
    dialogs_.confirm(POPUP_TYPE::NetworkRetry, reason, "Retry", "Cancel", onAnswer);
}

}  // namespace roles
