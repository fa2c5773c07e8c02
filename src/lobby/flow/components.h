#pragma once

#include "controller/screens/menus.h"
#include "lobby/bidding/bidding_page.h"
#include "lobby/common/lobby_header.h"
#include "lobby/common/own_seat.h"
#include "lobby/common/world.h"
#include "lobby/selection/selection_page.h"
#include "lobby/waiting/party_room.h"
#include "lobby/waiting/search_seats.h"

// The widgets of the lobby. ParallaxScene owns them, and its flows control them. The widgets do not call each other.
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

// The page that is shown, or that will be shown when the background stops scrolling. The background scrolls between two
// pages until the server has sent the data for the next page.
struct Travel {
    MenuType currentMenu = MenuType::None;  // also None while a result is shown
    bool isScrolling = false;
    bool showMenuOnScroll = true;  // if true, the next frame ends the scrolling and shows the page
};

}  // namespace lobby
