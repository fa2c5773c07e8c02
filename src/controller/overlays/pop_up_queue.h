#pragma once

#include <deque>
#include <functional>
#include <string>
#include <vector>

#include "controller/base/timers.h"
#include "engine/core/object.h"

namespace engine {
class Node;
}

namespace roles {

class CurrentScreen;
class CurrentTable;
class Dialogs;
class OwnPlayer;
class Panels;

// Opens dialogs, panels and web pages that should not interrupt the player, such as offers, the daily bonus and
// messages from the server. They open one after the other, each as soon as the player is free. "Free" means that the
// player is logged in, is at the game selection, and has neither a table nor a request for one. No dialog, panel or web
// page may be open. A change of account removes all waiting pop-ups.
//
//     popUpQueue_.openWhenPlayerIsFree("offer", [this, offer] { showOffer(offer); });
class PopUpQueue {
public:
    using OpenFunction = std::function<void()>;

    PopUpQueue(const CurrentScreen& screen, const CurrentTable& table, OwnPlayer& me, Dialogs& dialogs, Panels& panels);

    // Calls `open` as soon as the player is free. Replaces the waiting pop-up with the same key. A pop-up that the
    // player closes does not open again. If a lost connection, a game or another panel closes a dialog or panel of this
    // queue, it opens again later. If a dialog or panel with this key is already open, `open` is called only when it
    // opens again.
    void openWhenPlayerIsFree(std::string key, OpenFunction open);
    // Does the same for a short message. If a game ends before the player is free, the message already appears on the
    // result screen, as soon as the treasure chest has disappeared. After a relearning game, or a tournament that has a
    // web page for its result, the ranking is not shown, so the message waits for the lobby.
    void openAfterGame(std::string key, OpenFunction open);

    // Returns a function that tells whether the screen is unchanged since this call: the scene, the table, and the open
    // dialogs and panels are the same, and the player has not left the game selection or opened a web page. Messages
    // without buttons are ignored. A reply handler calls the function before it opens something, so that a late reply
    // does not interrupt the player:
    //
    //     request<Task>(build, [this, isScreenUnchanged = popUpQueue_.makeScreenUnchangedCheck()](...) { ... });
    std::function<bool()> makeScreenUnchangedCheck() const;

private:
    struct PopUp {
        std::string key;
        OpenFunction open;
        engine::Weak<engine::Node> layer;  // the dialog or panel that `open` has opened
        bool mayOpenAtResult = false;
    };

    void enqueue(PopUp popUp);
    void openNextPopUp();
    void openPopUpAtResult();
    void suspendOpenPopUp();
    void requeuePopUpOf(const engine::Node& layer);
    bool isPlayerAtGameSelection() const;  // also true while a dialog is open or the connection is lost
    bool isOpen(const PopUp& popUp) const;
    std::vector<engine::Node*> getOpenLayersExceptMessages() const;

    const CurrentScreen& screen_;
    const CurrentTable& table_;
    Dialogs& dialogs_;
    const Panels& panels_;
    Timers timers_;
    std::deque<PopUp> waitingPopUps_;
    PopUp latestPopUp_;
};

}  // namespace roles
