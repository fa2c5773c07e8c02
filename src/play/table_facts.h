#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "sdk/facebook_native_ad.h"
#include "widgets/players/current_game.h"

// What the parts of the game scene keep asking the controller.

PLAYER_STATUS myStatus();
bool isOwnPlayer(const std::string& playerId);
std::string ownAddress();  // bare; empty until the player is known

std::int64_t secondsNow();  // since 1970, by the server's clock

// What is shown in place of this question; nothing when it is an ordinary one or the advertisement is not ready.
std::optional<quobi::FacebookNativeAd> readyAdvertisement(const TableQuestion& question);
