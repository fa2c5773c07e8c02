#pragma once

#include "controller/screens/menus.h"
#include "lobby/bidding/bidding_page.h"
#include "lobby/common/lobby_header.h"
#include "lobby/common/lobby_scenery.h"
#include "lobby/common/own_portrait.h"
#include "lobby/selection/game_selection_page.h"
#include "lobby/waiting/opponent_search.h"
#include "lobby/waiting/party_room.h"

// The widgets of the lobby. ParallaxScene owns them, and its flows control them. The widgets do not call each other.
namespace lobby {

struct LobbyWidgets {
    engine::Node& layer;
    LobbyScenery scenery;
    LobbyHeader header;
    OwnPortrait ownPortrait;
    GameSelectionPage selection;
    OpponentSearch opponentSearch;
    PartyRoom party;
    BiddingPage bidding;
};

// The current page. While the background scrolls, this is the next page or still the previous one. The scrolling can
// last until the server has sent the data for the next page.
struct ScrollState {
    MenuType currentMenu = MenuType::None;  // also None while a result is shown
    bool isScrolling = false;
    bool shouldStopInNextFrame = true;  // if true, the next frame ends the scrolling and shows the page
};

}  // namespace lobby
