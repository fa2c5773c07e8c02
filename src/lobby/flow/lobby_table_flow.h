#pragma once

#include <string>
#include <vector>

#include "lobby/flow/lobby_pages.h"

class YarvelGame;
struct YarvelAnimations;
struct YarvelBiddingCategory;
struct YarvelFinalCategories;

namespace lobby {

// Shows the events of the joined table in the lobby, and opens the play scene when the questions begin. After a lost
// connection, it restores the page from the table's model.
class LobbyTableFlow {
public:
    LobbyTableFlow(LobbyWidgets& lobbyWidgets, ScrollState& scrollState, LobbyPages& pages)
        : lobbyWidgets_(lobbyWidgets), scrollState_(scrollState), pages_(pages) {}

    // Prepares the lobby for a game that the player joins or plays again. If `showNow` is true and the game is public,
    // shows the waiting page immediately. Otherwise, the background scrolls until the state of the table arrives.
    void startGame(bool showNow);
    void applyAnimatedMoves(const YarvelAnimations& event);
    void reSyncGame();
    void updateTimeUntilPartyStart(const YarvelGame& game);

private:
    void showTable(const YarvelGame& game);
    void showWaitingTable(const YarvelGame& game);
    void setYarvelGame(const YarvelGame& game);
    void showPlayersOf(const YarvelGame& game);
    void removePlayersMissingFrom(const YarvelGame& game);
    void resumeBidding(const YarvelGame& game);
    void showChosenCategories(const YarvelGame& game);

    void handlePlayerLeft(const std::string& playerId);
    void handleNewAdmin();
    void onGameInfoReceived();
    void onBiddingCategoriesReceived(const YarvelBiddingCategory& offeredCategories);
    void onFinalCategoriesReceived(const YarvelFinalCategories& finalCategories);
    void showGamePlayScene();

    LobbyWidgets& lobbyWidgets_;
    ScrollState& scrollState_;
    LobbyPages& pages_;
};

}  // namespace lobby
