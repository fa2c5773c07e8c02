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

// What the game has to say of its own accord: offers, pages, the daily bonus, questions of the server. It opens when
// the player is free for it, one piece after the other: logged in and at the game selection, without a table or a way
// to one, and with no dialog, panel or page open. All of it belongs to the account.
//
//     news_.tell("offer", [this, offer] { showOffer(offer); });
class News {
public:
    using Opening = std::function<void()>;

    News(const CurrentScreen& screen, const CurrentTable& table, OwnPlayer& me, Dialogs& dialogs, Panels& panels);

    // A player who is free sees it at once. It takes the place of what waits with the same subject, and is dropped
    // while that is open. It has ended when the player has closed it; what anything else takes away, such as a cut
    // line, a game or another panel, opens again.
    void tell(std::string subject, Opening open);

    // For a reply that is to open what the player has asked for: whether they are still there to see it, in the same
    // scene and at the same table, with the same dialogs and panels open and no other page over them, whatever notices
    // come and go.
    //
    //     request<Task>(build, [this, isAwaited = news_.attention()](bool ok, const Reply& reply) { ... });
    std::function<bool()> attention() const;

private:
    struct Piece {
        std::string subject;
        Opening open;
        engine::Weak<engine::Node> layer;  // the dialog or panel that it has opened
    };

    void takeTurn();
    void takeAway();
    void putBack(const engine::Node& layer);
    bool isPlayerHome() const;  // whatever is open, and also without a line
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
