#pragma once

#include <string>
#include <vector>

#include "controller/base/notice.h"
#include "lobby/flow/lobby_widgets.h"

class ResultLayer;
class YarvelPageView;
struct YarvelGameResult;
struct YarvelPlayer;

namespace lobby {

// Shows the lobby's pages and switches between them. It also owns the strip of the other players on the road, and the
// result of a game.
class LobbyPages {
public:
    LobbyPages(LobbyWidgets& lobbyWidgets, ScrollState& scrollState);
    ~LobbyPages();

    // Scrolls the background, and shows the page as soon as the scrolling can end (see ScrollState). Does nothing if
    // this is already the current page.
    void scrollToMenu(MenuType page);
    // Hides all pages, and scrolls the background until a page can be shown.
    void startScroll();
    // Moves the players to the road, and scrolls the background until the categories for the bidding arrive.
    void scrollToBiddingMenuWithDelay();
    void updateScroll(float elapsedSeconds);
    // Ends the scrolling and shows the page at once.
    void showMenuFor(MenuType page);
    void hideAllMenus();
    // Releases the current game, removes its pages and notices, and shows the game selection.
    void resetBackToGameSelection();
    // Removes the strip of players and all pages except the bidding page. Creates a new portrait of the local player.
    void resetData();
    // Stops all delayed actions of the layer. If the clouds have already begun to cover the screen for a game, moves
    // them away again.
    void cancelPendingActions();

    // Creates a new strip of players, and the opponent slots or the party room. All of them are hidden at first. For a
    // tournament or a relearning game, shows a notice instead.
    void initMatchMaking();
    void animatePlayersToBottom();
    void updateUIWithPlayer(const YarvelPlayer& player);
    void updatePlayerCountLabel();
    // Returns null unless initMatchMaking() has created the strip of players.
    YarvelPageView* pageView() const { return playersPageView_.get(); }
    std::vector<std::string> getVectorOfPageViewPlayerIDs() const;
    void removePlayersPageView();

    // Shows the notice "JOINING TOURNAMENT" if the player is waiting for a tournament to begin. Otherwise removes the
    // joining notice.
    void updateJoiningNotice();
    void removeJoiningNotice() { joiningNotice_ = nullptr; }

    // Changes the title of the bidding page to "SELECTED CATEGORIES".
    void reshuffleUIAndShowPotValue();

    void showWinner(const YarvelGameResult& result);
    void removeResultLayer();

    void refreshPlayerAvatar();
    void updateChips();

private:
    void removeWaitingNotices();
    void removeTableWidgets();
    void showGameSelection();
    void onGameSelectionShown();
    void showMatchMaking();
    void showBidding();
    void placePlayersAtBottom();

    LobbyWidgets& lobbyWidgets_;
    ScrollState& scrollState_;
    engine::Ref<YarvelPageView> playersPageView_;
    engine::Ref<ResultLayer> resultLayer_;
    roles::Notice joiningNotice_;  // for a tournament or a relearning game
};

}  // namespace lobby
