#pragma once

#include "table/yarvel_game.h"

// What the screens keep asking about the game that the player is in.

// Null without a table: a scene may run on for a second after the player has left.
const YarvelGame* currentGame();
TableState tableState();   // TABLE_UNKNOWN without one
PLAYER_STATUS myStatus();  // STATUS_NONE without one
bool hasSeat();            // so that its next game comes to the player, too; as far as the server has said

// On the way to a table, its kind is known before the game is there. Without either it counts as public.
bool isPublicGame();
bool isParty();
bool isPartyOrPrivate();
bool isTournament();
bool isRelearning();
// Whether the player sees others at the table, and collects the penalty word against them.
bool hasOpponents();
