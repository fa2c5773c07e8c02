/*
 * Converts a player record into the form for the table's model; the message's sender becomes the
 * table ID, and isWatchingText is "false" whatever the status.
 */
#include "protocol/social/players.h"

CPPPlayerInfo MakePlayerInfo(const YarvelPlayerStruct& player) {
    return {
        .tableId = player.sender,
        .playerId = player.playerId,
        .money = player.money,
        .level = player.level,
        .playerName = player.name,
        .xp = player.xp,
        .yarvelLetters = player.penaltyLetters,
        .tablePlayerCount = player.total,
        .isWatchingText = "false",
        .statistics = player.statistics,
        .status = player.status,
    };
}
