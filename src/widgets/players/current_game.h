#pragma once

#include "table/yarvel_game.h"

// Queries about the game in which the player takes part. Several screens use them.

// Returns null if the player is at no table. A running scene must expect this, because it may continue for a moment
// after the player has left.
const YarvelGame* currentGame();
TableState tableState();   // TABLE_UNKNOWN if there is no game
PLAYER_STATUS myStatus();  // STATUS_NONE if there is no game
// Returns true if the player has a seat at the table. Also returns true while the server has not yet confirmed whether
// the player still has the seat.
bool hasSeat();

// While the player is at no table, these functions use the kind of game that the player has requested. If no kind has
// been requested, the game counts as public.
bool isPublicGame();
bool isPartyGame();
bool isPartyOrPrivateGame();
bool isTournament();
bool isRelearningGame();
// Returns true unless the game is a tournament or a relearning game.
bool hasOpponents();
