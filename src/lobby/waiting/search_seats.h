#pragma once

#include <deque>
#include <functional>
#include <string>
#include <vector>

#include "lobby/waiting/seat.h"

struct YarvelPlayer;

namespace lobby {

// The four seats of a public table, and who sits where. Strangers take the seat that has been free longest; a fifth
// one, and everybody while the seats are not built, gets none.
class SearchSeats {
public:
    SearchSeats(engine::Node& layer, std::function<void()> onReachedBottom)
        : layer_(layer), onReachedBottom_(std::move(onReachedBottom)) {}

    void build();  // hidden
    void show();
    void hide();
    void takeDown();
    bool isBuilt() const { return !seats_.empty(); }

    // Somebody who has a seat keeps it.
    void seatPlayer(const YarvelPlayer& player);
    // The seat searches again while the table waits; later it goes on showing who has left.
    void removePlayerFromPlayerHolderFor(const std::string& playerId);
    void updateAvatarForID(const std::string& playerId);

    // The game begins: the search ends, and the seats go one after the other.
    void animatePlayersToBottom();

private:
    engine::Ref<Seat> getEmptySlot();  // which is then free no more
    void resetPlayerHolderFor(Seat& seat);
    Seat* getPlayerHolderFor(const std::string& playerId) const;

    engine::Node& layer_;
    std::function<void()> onReachedBottom_;
    std::vector<engine::Ref<Seat>> seats_;  // from the top
    std::deque<engine::Ref<Seat>> freeSlots_;
};

}  // namespace lobby
