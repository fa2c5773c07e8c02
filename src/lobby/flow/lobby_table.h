#pragma once

#include <string>
#include <vector>

#include "lobby/flow/lobby_pages.h"

class YarvelGame;
struct YarvelAnimations;
struct YarvelBiddingCategory;
struct YarvelFinalCategories;

namespace lobby {

// Shows the events of the joined table, from the first player to the first question. After a lost connection, it
// restores the page from the table's model.
class LobbyTable {
public:
    LobbyTable(Components& components, Travel& travel, LobbyPages& pages)
        : parts_(components), travel_(travel), pages_(pages) {}

    // Called when the server has given the player a seat. If `showNow` is false, the background scrolls until the state
    // of the table arrives.
    void startGame(bool showNow);
    void applyAnimatedMoves(const YarvelAnimations& event);
    void reSyncGame();

private:
    void showTable(const YarvelGame& game);
    void showGatheringTable(const YarvelGame& game);
    void setYarvelGame(const YarvelGame& game);
    void seatPlayersOf(const YarvelGame& game);
    void unseatThoseMissingFrom(const YarvelGame& game);
    void takePartyTime(const YarvelGame& game);
    void resumeBidding(const YarvelGame& game);
    void showChosenCategories(const YarvelGame& game);

    void handlePlayerLeft(const std::string& playerId);
    void handleNewAdmin();
    void onGameInfoReceived();
    void onBiddingOffer(const YarvelBiddingCategory& offer);
    void onFinalCategories(const YarvelFinalCategories& finals);
    void showGamePlayScene();

    Components& parts_;
    Travel& travel_;
    LobbyPages& pages_;
};

}  // namespace lobby
