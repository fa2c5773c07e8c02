#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "protocol/social/players.h"

class CFriend;

enum class TableType { Ordinary = 0, OwnChips = 2 };  // at the latter, what is bought does not come to the table

// A player who sits at the table. The model and the scenes share the record; only the model changes it.
struct YarvelPlayer {
    YarvelPlayer(std::shared_ptr<CFriend> friendRecord, TableType tableType, const CPPPlayerInfo& info);

    std::int64_t getChipsForGamePlay() const { return chipsForGamePlay; }
    void setChipsForPurchases(std::int64_t chips);
    // A player in the game who gets the whole penalty word is out.
    void setStanding(PLAYER_STATUS newStatus, const std::string& letters);
    const std::string& getImageURL() const { return imageUrl; }
    void setImageURL(const std::string& url) { imageUrl = url; }

    std::string playerId;  // a JID
    std::string playerName;
    std::shared_ptr<CFriend> friendRecord;  // the friends store's, or one made for a stranger
    std::string imageUrl;
    std::string playerLevel;
    std::int64_t chipsForPurchases = 0;
    std::int64_t chipsForGamePlay = 0;

    PLAYER_STATUS status = STATUS_NONE;
    std::string yarvelLetters;   // of the penalty word, so far
    bool isPlayingFlag = false;  // was seated when a game began
    TableType tableTypeCode = TableType::Ordinary;

public:  // Spare: nothing calls these.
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
