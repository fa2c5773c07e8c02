#include "table/yarvel_player.h"

#include "platform/text/read_number.h"

YarvelPlayer::YarvelPlayer(std::shared_ptr<CFriend> friendRecord, TableType tableType, const CPPPlayerInfo& info)
    : playerId(info.playerId),
      playerName(info.playerName),
      friendRecord(std::move(friendRecord)),
      playerLevel(info.level),
      status(info.status),
      yarvelLetters(info.yarvelLetters),
      tableTypeCode(tableType) {
    setChipsForPurchases(quobi::readLongNumber(info.money));
}

void YarvelPlayer::setChipsForPurchases(std::int64_t chips) {
    chipsForPurchases = chips;
    if (tableTypeCode != TableType::OwnChips) chipsForGamePlay = chips;
}
