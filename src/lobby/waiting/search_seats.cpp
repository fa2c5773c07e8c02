/*
 * Keeps track of which opponent sits in which seat while a table gathers its players. build()
 * makes the seats and queues the same objects as free; seatPlayer() takes the front one, and a
 * reset puts it at the back. The player ID inside each Seat is the only record of who sits there,
 * so lookups walk through seats_.
 */
#include "lobby/waiting/search_seats.h"

#include "controller/flow/navigation.h"
#include "lobby/lobby_kit.h"
#include "table/same_address.h"

using namespace engine;

namespace lobby {
namespace {

// A tap on a slot only plays a sound. It does not open the player's profile, because profiles can be opened only after
// the game has begun, in the strip of players on the road.
void seatTapped() {
    if (controller().navigation().requireOnline()) playTapSound();
}

}  // namespace

void SearchSeats::build() {
    takeDown();
    const float room = visibleSize().height - roadLayerHeight;
    for (int index = 0; index < Seat::kCount; ++index) {
        seats_.push_back(put(layer_, create<Seat>(seatTapped), Seat::placeOf(index, room), z::kSeats));
    }
    // The queue starts in screen order, so the first player gets the top seat.
    freeSlots_.assign(seats_.begin(), seats_.end());
}

void SearchSeats::show() {
    for (const auto& seat : seats_) seat->popUp(tableState() <= TABLE_WAITING);
}

void SearchSeats::hide() {
    for (const auto& seat : seats_) seat->setVisible(false);
}

void SearchSeats::takeDown() {
    for (const auto& seat : seats_) seat->removeFromParent();
    seats_.clear();
    freeSlots_.clear();
}

void SearchSeats::seatPlayer(const YarvelPlayer& player) {
    // An empty ID marks a free seat, so a player without an ID would use up a seat that still
    // counts as free.
    if (player.playerId.empty() || getPlayerHolderFor(player.playerId)) return;
    const Ref<Seat> seat = getEmptySlot();
    if (!seat) return;
    const bool isGathering = tableState() == TABLE_WAITING || tableState() == TABLE_RESULTS;
    seat->take(player.playerId, player.playerName, player.getChipsForGamePlay(), isGathering);
}

void SearchSeats::removePlayerFromPlayerHolderFor(const std::string& playerId) {
    Seat* seat = getPlayerHolderFor(playerId);
    if (seat && tableState() == TABLE_WAITING) resetPlayerHolderFor(*seat);
}

// The seat must not be in the queue already, or two players would get it. With seats 2 and 3 free,
// resetting seat 0 gives the order 2, 3, 0.
void SearchSeats::resetPlayerHolderFor(Seat& seat) {
    seat.resetPlayerHolder();
    freeSlots_.emplace_back(&seat);
}

void SearchSeats::updateAvatarForID(const std::string& playerId) {
    if (Seat* seat = getPlayerHolderFor(playerId)) seat->updatePlayerPicture();
}

// The seats leave 0.1, 0.2, 0.3 and 0.4 seconds after the call. Each one gets onReachedBottom_, so
// it is called once per seat and not once for the whole row.
void SearchSeats::animatePlayersToBottom() {
    float delay = 0;
    for (const auto& seat : seats_) {
        delay += 0.1f;
        seat->stopSearching();
        seat->leaveForTheRoad(delay, onReachedBottom_);
    }
}

Ref<Seat> SearchSeats::getEmptySlot() {
    if (freeSlots_.empty()) return nullptr;
    const Ref<Seat> seat = freeSlots_.front();
    freeSlots_.pop_front();
    return seat;
}

Seat* SearchSeats::getPlayerHolderFor(const std::string& playerId) const {
    for (const auto& seat : seats_) {
        if (sameAddress(seat->playerId(), playerId)) return seat.get();
    }
    return nullptr;
}

}  // namespace lobby
