#pragma once

#include "table/yarvel_game.h"

// Queries about the current game. Several screens use them.

// Returns null if there is no current table. A running scene must expect this, because the table may close while the
// scene is still running.
const YarvelGame* currentGame();
TableState tableState();   // TABLE_UNKNOWN if there is no game
PLAYER_STATUS myStatus();  // STATUS_NONE if there is no game
// Returns true if the player has a seat at the table. Also returns true while the server has not yet confirmed whether
// the player still has the seat.
bool hasSeat();

// Without a current table, these functions use the kind of game that the player has requested. If no kind has been
// requested, the game counts as public.
bool isPublicGame();
bool isPartyGame();
bool isPartyOrPrivateGame();
bool isTournament();
bool isRelearningGame();
// Returns true unless the game is a tournament or a relearning game.
bool hasOpponents();
