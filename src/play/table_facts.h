#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "sdk/facebook_native_ad.h"
#include "table/yarvel_game.h"

// What the parts of the game scene keep asking the controller.

// Null when the player has left the table; the scene stays a second longer.
const YarvelGame* currentGame();
PLAYER_STATUS myStatus();
bool isOwnPlayer(const std::string& playerId);
std::string ownAddress();  // bare; empty until the player is known

bool isPublicGame();
bool isPartyGame();  // or a private one
bool isTournament();
bool isRelearning();
// Whether the player sees others at the table, and collects the penalty word against them.
bool hasOpponents();

std::int64_t secondsNow();  // since 1970, by the server's clock

// What is shown in place of this question; nothing when it is an ordinary one or the advertisement is not ready.
std::optional<quobi::FacebookNativeAd> readyAdvertisement(const TableQuestion& question);
