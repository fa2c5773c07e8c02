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

// Opens dialogs and panels that no tap has asked for, such as offers, web pages, the daily bonus and questions of the
// server. They open one after the other, when the player is free. The player is free when they are logged in and at the
// game selection, have no table and have requested none, and no dialog, panel or web page is open. A change of account
// removes all waiting pop-ups.
//
//     popUpQueue_.openWhenPlayerIsFree("offer", [this, offer] { showOffer(offer); });
class News {
public:
    using Opening = std::function<void()>;

    News(const CurrentScreen& screen, const CurrentTable& table, OwnPlayer& me, Dialogs& dialogs, Panels& panels);

    // Calls `open` at once if the player is free, otherwise later. Replaces the waiting pop-up with the same key. Does
    // nothing if a pop-up with this key is open. When the player closes the pop-up, it is finished. When anything else
    // closes it, such as a lost connection, a game or another panel, it opens again later.
    void tell(std::string subject, Opening open);

    // Returns a function that tells whether the screen is unchanged since this call: the same scene and table, the same
    // open dialogs and panels, and no other web page. Messages without a question are ignored. A reply that opens
    // something checks this first, so that a late reply does not interrupt the player:
    //
    //     request<Task>(build, [this, isScreenUnchanged = popUpQueue_.makeScreenUnchangedCheck()](...) { ... });
    std::function<bool()> attention() const;

private:
    struct Piece {
        std::string subject;
        Opening open;
        engine::Weak<engine::Node> layer;  // the dialog or panel that `open` has opened
    };

    void takeTurn();
    void takeAway();
    void putBack(const engine::Node& layer);
    bool isPlayerHome() const;  // ignores open dialogs and the connection
    bool isOpen(const Piece& piece) const;
    std::vector<engine::Node*> layersWithoutNotices() const;

    const CurrentScreen& screen_;
    const CurrentTable& table_;
    Dialogs& dialogs_;
    const Panels& panels_;
    Timers timers_;
    std::deque<Piece> waiting_;
    Piece latest_;
};

}  // namespace roles
