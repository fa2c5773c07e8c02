#pragma once

#include <functional>

#include "controller/base/pending_callback.h"
#include "controller/base/signal.h"
#include "controller/role.h"
#include "controller/screens/menus.h"

namespace roles {

class Ads;
class Inventory;

// Switches between the scenes, and asks the player whether to connect again after the connection is lost.
class Navigation : private Role {
public:
    Navigation(const CommonRoles& commonRoles, Inventory& inventory, Ads& ads);

    // If the lobby is running, scrolls it to `menu`. Otherwise opens the lobby, and calls `onReady` when it is ready,
    // unless another function already waits for the lobby.
    void showParallaxScene(MenuType menu, std::function<void()> onReady);
    // Opens a lobby that shows the current table, or the game selection if there is no table. If the lobby is already
    // running, scrolls it to the game selection.
    void showParallaxScene();
    void showGameSelection();
    void showGamePlayScene();

    void goBackToGameSelection();  // also discards the current table
    void goBackToGameSelectionAndPlayAgain();

    // The lobby and the play scene call these functions when they are ready.
    void onLobbyReady() { runReadyCallback(lobbyReadyCallback_); }
    void onPlaySceneReady() { runReadyCallback(playSceneReadyCallback_); }

    void OnNetworkConnectivityChanged(bool connected);
    // Returns whether the player is online. If not, calls showNetworkRetryDialog().
    bool checkOnlineOrShowRetryDialog();
    // Asks whether to connect again. After "Cancel" the game selection opens. Does nothing while the play scene shows a
    // game, or while the player is online.
    void showNetworkRetryDialog(const std::string& reason = kNoConnectionText);
    // Shows the retry dialog, also in the play scene. Does nothing while the player is online. After "Cancel" the
    // dialog opens again.
    void showBlockingNetworkPopup();

private:
    friend class SeatManager;
    friend class Invitations;
    // Shows in the lobby that the player is joining a table. If the lobby is not running, opens the play scene.
    void OnJoinPublicTableSuccess();
    Signal SignalLobbyShown;  // emitted when a new lobby opens, and by each call of showParallaxScene
    Signal SignalPlayAgain;   // emitted when the player waits for the next game at the same table
    Signal SignalSceneReady;  // emitted when a new scene is on the screen, so that it can show the current notices
    PendingCallback& lobbyReadyCallback() { return lobbyReadyCallback_; }
    // Shows the current table in a new lobby. Without a table, shows the game selection, or that the player is joining
    // a table.
    void onNewLobbyReady();

    friend class TableEvents;
    void resyncSceneWithTable();  // lets the running scene read the state of the table again
    PendingCallback& playSceneReadyCallback() { return playSceneReadyCallback_; }

    void runReadyCallback(PendingCallback& callback) {
        callback.run();
        SignalSceneReady();
    }
    void openLobby(std::function<void()> onReady);
    void showLoginMenu();
    void playAgain();
    void askToReconnect(const std::string& reason, std::function<void()> onCancel);

    static inline const std::string kNoConnectionText = "Check your internet connection";

    Inventory& inventory_;
    Ads& ads_;
    PendingCallback lobbyReadyCallback_;
    PendingCallback playSceneReadyCallback_;
};

}  // namespace roles
