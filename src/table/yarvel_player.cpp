/*
 * Fills a player's record from the protocol's player info and keeps two derived values in step:
 * the status, which also depends on the penalty letters, and the game chips, which follow the
 * purchase chips except at an OwnChips table.
 */
#include "table/yarvel_player.h"

#include "platform/text/read_number.h"
#include "table/penalty_word.h"

YarvelPlayer::YarvelPlayer(std::shared_ptr<CFriend> friendRecord, TableType tableType, const CPPPlayerInfo& info)
    : playerId(info.playerId),
      playerName(info.playerName),
      friendRecord(std::move(friendRecord)),
      playerLevel(info.level),
      tableTypeCode(tableType) {
    setStatusAndPenaltyLetters(info.status, info.yarvelLetters);
    // Relies on `tableTypeCode`, already set by the initializer list; at an OwnChips table
    // `chipsForGamePlay` keeps its initial 0 here.
    setChipsForPurchases(quobi::readInt64(info.money));
}

void YarvelPlayer::setStatusAndPenaltyLetters(PLAYER_STATUS newStatus, const std::string& penaltyLetters) {
    status = newStatus == STATUS_PLAYING && isPenaltyWordComplete(penaltyLetters) ? STATUS_YARVEL : newStatus;
    yarvelLetters = penaltyLetters;
}

void YarvelPlayer::setChipsForPurchases(std::int64_t chips) {
    chipsForPurchases = chips;
    if (tableTypeCode != TableType::OwnChips) chipsForGamePlay = chips;
}
