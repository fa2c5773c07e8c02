#pragma once

#include "controller/screens/menus.h"
#include "lobby/bidding/bidding_page.h"
#include "lobby/common/lobby_header.h"
#include "lobby/common/own_seat.h"
#include "lobby/common/world.h"
#include "lobby/selection/selection_page.h"
#include "lobby/waiting/party_room.h"
#include "lobby/waiting/search_seats.h"

// The components that the lobby's scene owns and its flows control. The components do not know each other.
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

// The current page, or the next page while the town scrolls. The town scrolls between two pages until the server has
// answered.
struct Travel {
    MenuType currentMenu = MenuType::None;  // also None while a result is shown
    bool isScrolling = false;
    bool showMenuOnScroll = true;  // if true, the next frame ends the scrolling and shows the page
};

}  // namespace lobby
