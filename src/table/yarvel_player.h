#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "protocol/social/players.h"

class CFriend;

// At a table of the type OwnChips, players play with separate chips, and not with the chips that they use for
// purchases.
enum class TableType { Ordinary = 0, OwnChips = 2 };

// A player who sits at the table. The model shares this object with the controller and the scenes.
struct YarvelPlayer {
    YarvelPlayer(std::shared_ptr<CFriend> friendRecord, TableType tableType, const CPPPlayerInfo& info);

    std::int64_t getChipsForGamePlay() const { return chipsForGamePlay; }
    void setChipsForPurchases(std::int64_t chips);
    // If `newStatus` is STATUS_PLAYING but the player has all letters of the penalty word, sets STATUS_YARVEL instead.
    void setStatusAndPenaltyLetters(PLAYER_STATUS newStatus, const std::string& penaltyLetters);
    const std::string& getImageURL() const { return imageUrl; }
    void setImageURL(const std::string& url) { imageUrl = url; }

    std::string playerId;  // a JID
    std::string playerName;
    std::shared_ptr<CFriend> friendRecord;  // from the friend store, or created for other players; unused so far
    std::string imageUrl;
    std::string playerLevel;
    std::int64_t chipsForPurchases = 0;
    std::int64_t chipsForGamePlay = 0;

    PLAYER_STATUS status = STATUS_NONE;
    std::string yarvelLetters;   // the penalty letters collected so far
    bool isPlayingFlag = false;  // becomes true when a game begins
    TableType tableTypeCode = TableType::Ordinary;

public:  // The rest of this class is unused so far, but kept for later features.
    std::int64_t getChipsForPurchases() const { return chipsForPurchases; }
    const std::string& getPlayerRank() const { return playerRank; }
    const std::string& getPlayerLevel() const { return playerLevel; }
    std::int64_t getLastBet() const { return lastBet; }
    bool isPlaying() const { return isPlayingFlag; }
    void incrementRoundsPlayed() { ++roundsPlayed; }
    void incrementRoundsWon() { ++roundsWon; }

    std::string playerRank;
    std::int64_t lastBet = 0;
    int roundsPlayed = 0;
    int roundsWon = 0;
};
