#include "controller/flow/navigation.h"

#include "controller/economy/ads.h"
#include "controller/economy/inventory.h"
#include "controller/role_includes.h"
#include "engine/scene/director.h"
#include "session/main_app.h"
#include "table/yarvel_game.h"

namespace roles {
namespace {

constexpr float kCloudTransitionSeconds = 1;

void scrollToGameSelection() {
    if (auto* lobby = CurrentScreen::runningLobby()) lobby->scrollToMenu(MenuType::GameSelection);
}

}  // namespace

Navigation::Navigation(const CommonRoles& commonRoles, Inventory& inventory, Ads& ads)
    : Role(commonRoles), inventory_(inventory), ads_(ads) {
    me_.SignalLoggedOut.connect([this] {
        lobbyReadyCallback_.clear();
        playSceneReadyCallback_.clear();
    });
}

// Discards the callback for the play scene. If that scene was requested in the same frame, the lobby replaces it. The
// callback would then stay stored, and run when a later play scene opens.
void Navigation::openLobby(std::function<void()> onReady) {
    playSceneReadyCallback_.clear();
    lobbyReadyCallback_.setIfEmpty(std::move(onReady));
    engine::showScene(screen_.factory().makeLobbyScene());
    SignalLobbyShown();
}

void Navigation::showGamePlayScene() {
    lobbyReadyCallback_.clear();
    engine::showScene(screen_.factory().makePlayScene());
}

void Navigation::showParallaxScene(MenuType menu, std::function<void()> onReady) {
    LobbyScreen* lobby = screen_.runningLobby();
    if (!lobby) return openLobby(std::move(onReady));
    lobby->scrollToMenu(menu);
    SignalLobbyShown();
}

void Navigation::showParallaxScene() {
    showParallaxScene(MenuType::GameSelection, [this] {
        if (table_.currentGame()) resyncSceneWithTable();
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

void Navigation::resyncSceneWithTable() {
    if (CallBackHandler* handler = screen_.currentHandler()) handler->reSyncGame();
}

void Navigation::goBackToGameSelection() {
    // Resets the lobby before the table is cleared, because the lobby needs the table to know that the player was
    // waiting for a game.
    LobbyScreen* lobby = screen_.runningLobby();
    if (lobby) {
        lobby->removeResultScreen();
        lobby->resetBackToGameSelection();
    }
    table_.clearCurrentGame();
    // The program may have ended while a party was published. The setting is kept until the server has told that the
    // player has no seat, because the party is published again when its host returns.
    if (seatState().isSeatConfirmed && !seatState().hasSeat()) engine::settings().setBool(keys::kNearbyCheckBox, false);
    if (lobby) return;

    engine::Scene* scene = engine::director().runningScene();
    if (!scene || screen_.runningSplash()) return;
    const auto openNewLobby = [this] {
        // Discards the stored callback, because it may start the next game at the table that the player is leaving.
        lobbyReadyCallback_.clear();
        openLobby([this] { onNewLobbyReady(); });
    };
    if (auto* play = screen_.runningPlay()) {
        play->animateInTransitionalClouds(kCloudTransitionSeconds);
        scene->run(engine::sequence(engine::wait(kCloudTransitionSeconds),
                                    engine::call(mainThread_.bindToOwner(openNewLobby))));
    } else {
        openNewLobby();
    }
}

void Navigation::onNewLobbyReady() {
    if (auto* lobby = screen_.runningLobby()) {
        lobby->scrollToMenu(MenuType::GameSelection);
        lobby->updateTournamentButton();
        lobby->updateRelearningButton();
    }
    // If the player has accepted an invitation at the old table, the new table's description may have arrived before
    // this lobby has opened. The lobby then shows the new table.
    if (table_.currentGame()) return resyncSceneWithTable();
    if (table_.seatState().requestedSeat) OnJoinPublicTableSuccess();
}

void Navigation::goBackToGameSelectionAndPlayAgain() {
    LobbyScreen* lobby = screen_.runningLobby();
    if (!lobby) return openLobby([this] { playAgain(); });
    lobby->removeResultScreen();
    lobbyReadyCallback_.clear();
    playAgain();
}

void Navigation::playAgain() {
    if (YarvelGame* game = model()) game->resetGameState();
    if (!me_.isLoggedIn()) {
        scrollToGameSelection();
        OnNetworkConnectivityChanged(me_.hasNetwork());
    } else if (auto* lobby = screen_.runningLobby()) {
        lobby->startGame(true);
        SignalPlayAgain();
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
    const bool hasRunningScene = engine::director().runningScene() != nullptr;
    dialogs_.removeInputDialog(POPUP_TYPE::NetworkRetry);  // the reason that the dialog shows may be outdated
    if (!connected) {
        if (!hasRunningScene) return;
        showNetworkRetryDialog();
        if (me_.isLoggedIn()) g_mainApp->DoLogoutMainApp(false);
        return;
    }
    ads_.InitTapjoy();
    if (!hasRunningScene && !g_mainApp->GetClientSettings().user.empty()) return showLoginMenu();
    g_mainApp->DoLoginMainApp();
}

bool Navigation::checkOnlineOrShowRetryDialog() {
    if (me_.isOnline()) return true;
    showNetworkRetryDialog();
    return false;
}

void Navigation::showNetworkRetryDialog(const std::string& reason) {
    // During a game, the play scene itself shows that the player is offline. But a play scene that has opened offline
    // cannot begin its game. It has not set its handler yet, and needs the dialog.
    if (screen_.runningPlay() && screen_.currentHandler()) return;
    askToReconnect(reason, [this] { goBackToGameSelection(); });
}

void Navigation::showBlockingNetworkPopup() {
    askToReconnect(kNoConnectionText, [this] { showBlockingNetworkPopup(); });
}

// On the splash screen, the button "Cancel" closes the program, because there is no other screen to return to.
void Navigation::askToReconnect(const std::string& reason, std::function<void()> onCancel) {
    if (me_.isOnline() || dialogs_.hasPendingDialog(POPUP_TYPE::NetworkRetry)) return;
    const auto onAnswer = [this, onCancel = std::move(onCancel)](bool retry) {
        if (!retry) return screen_.runningSplash() ? engine::director().closeApplication() : onCancel();
        if (me_.isLoggedIn()) return;
        if (!me_.hasNetwork()) return showNetworkRetryDialog();
        g_mainApp->DoLoginMainApp();
    };
    dialogs_.askForConfirmation(POPUP_TYPE::NetworkRetry, reason, "Retry", "Cancel", onAnswer);
}

}  // namespace roles
