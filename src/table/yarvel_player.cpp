#include "table/yarvel_player.h"

#include "platform/text/read_number.h"
#include "table/penalty_word.h"

YarvelPlayer::YarvelPlayer(std::shared_ptr<CFriend> friendRecord, TableType tableType, const CPPPlayerInfo& info)
    : playerId(info.playerId),
      playerName(info.playerName),
      friendRecord(std::move(friendRecord)),
      playerLevel(info.level),
      tableTypeCode(tableType) {
    setStanding(info.status, info.yarvelLetters);
    setChipsForPurchases(quobi::readLongNumber(info.money));
}

void YarvelPlayer::setStanding(PLAYER_STATUS newStatus, const std::string& letters) {
    status = newStatus == STATUS_PLAYING && completesPenaltyWord(letters) ? STATUS_YARVEL : newStatus;
    yarvelLetters = letters;
}

void YarvelPlayer::setChipsForPurchases(std::int64_t chips) {
    chipsForPurchases = chips;
    if (tableTypeCode != TableType::OwnChips) chipsForGamePlay = chips;
}
