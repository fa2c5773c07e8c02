#pragma once

#include "controller/screens/menus.h"
#include "lobby/bidding/bidding_page.h"
#include "lobby/common/lobby_header.h"
#include "lobby/common/own_seat.h"
#include "lobby/common/world.h"
#include "lobby/selection/selection_page.h"
#include "lobby/waiting/party_room.h"
#include "lobby/waiting/search_seats.h"

// What the lobby's scene owns and lends to its flows. A component knows none of the others.
namespace lobby {

struct Components {
    engine::Node& layer;
    World world;
    LobbyHeader header;
    OwnSeat ownSeat;
    SelectionPage selection;
    SearchSeats seats;
    PartyRoom party;
    BiddingPage bidding;
};

// Where the player is, or is on the way to. Between two pages the town travels past, for as long as the server takes.
struct Travel {
    MenuType currentMenu = MenuType::None;  // also while a result lies over it
    bool isScrolling = false;
    bool showMenuOnScroll = true;  // the next frame of a journey is its last
};

}  // namespace lobby
