#pragma once

#include <functional>

#include "controller/base/gate.h"
#include "controller/base/signal.h"
#include "controller/role.h"
#include "controller/screens/menus.h"

namespace roles {

class Ads;
class Inventory;

// The ways between the scenes, and what the player is asked when the line is gone.
class Navigation : private Role {
public:
    Navigation(const Basics& basics, Inventory& inventory, Ads& ads);

    // `onReady` runs when a new lobby has entered the stage; one that runs already only scrolls.
    void showParallaxScene(MenuType menu, std::function<void()> onReady);
    void showParallaxScene();  // and the lobby catches up with the table
    void showGameSelection();
    void showGamePlayScene();

    void goBackToGameSelection();  // gives the table up
    void goBackToGameSelectionAndPlayAgain();

    // Each new scene says so once it has entered the stage.
    void onLobbyReady() { openGate(lobbyGate_); }
    void onPlayReady() { openGate(playGate_); }

    void OnNetworkConnectivityChanged(bool connected);
    bool requireOnline();                                                    // when not, the retry dialog is shown
    void showNetworkRetryDialog(const std::string& reason = kNoConnection);  // never during a game
    void showBlockingNetworkPopup();  // for a game that has run out of questions: cancelling does not help

private:
    friend class Joining;
    friend class Invitations;
    void OnJoinPublicTableSuccess();  // the way to a table is shown
    Signal SignalLobbyShown;          // whenever the lobby is asked for by showParallaxScene
    Signal SignalPlaysAgain;          // the player waits for the next game at the same table
    Signal SignalSceneReady;          // a new one, which shows nothing yet of what the one before was told
    Gate& lobbyGate() { return lobbyGate_; }
    void arriveAtGameSelection();  // in a new lobby, which shows a table that is there already

    friend class TableEvents;
    void resyncScene();  // the registered one reads the table anew
    Gate& playGate() { return playGate_; }

    void openGate(Gate& gate) {
        gate.open();
        SignalSceneReady();
    }
    void openLobby(std::function<void()> onReady);
    void showLoginMenu();
    void playAgain();
    void askToRetry(const std::string& reason, std::function<void()> onCancel);

    static inline const std::string kNoConnection = "Check your internet connection";

    Inventory& inventory_;
    Ads& ads_;
    Gate lobbyGate_;
    Gate playGate_;
};

}  // namespace roles
