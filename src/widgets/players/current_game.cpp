/*
 * Answers questions about the game by asking the controller's table on each call, so no state is
 * kept here that could go stale. Without a game, the state and status queries return fixed
 * fallback values.
 */
#include "widgets/players/current_game.h"

#include "controller/base/current_table.h"
#include "controller/game_controller.h"

namespace {

bool isGameType(std::string_view type) { return controller().table().getGameType() == type; }

}  // namespace

const YarvelGame* currentGame() { return controller().table().currentGame(); }
TableState tableState() { return currentGame() ? currentGame()->getGameState() : TABLE_UNKNOWN; }
PLAYER_STATUS myStatus() { return currentGame() ? currentGame()->getMyStatus() : STATUS_NONE; }
bool hasSeat() {
    const roles::CurrentTable& table = controller().table();
    // With a game, the result is false only if the seat state is confirmed and has no seat at this
    // table. Without a game it is false.
    return currentGame() && (!table.seatState().isSeatConfirmed || table.seatState().hasSeatAt(table.currentTableId()));
}

bool isPublicGame() { return isGameType(game_type::kPublic); }
bool isPartyGame() { return isGameType(game_type::kParty); }
bool isPartyOrPrivateGame() { return isPartyGame() || isGameType(game_type::kPrivate); }
bool isTournament() { return isGameType(game_type::kTournament); }
bool isRelearningGame() { return isGameType(game_type::kRelearning); }
// Works by exclusion, so a game type that is not named here counts as having opponents.
bool hasOpponents() { return !isTournament() && !isRelearningGame(); }
