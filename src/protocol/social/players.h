#pragma once

#include <string>
#include <vector>

// What messages say about players. Plain records: read on the XMPP thread, then owned by whoever gets them on the main
// thread.

// How a player takes part in the game at a table. The numbers are also kept with the table's players.
enum PLAYER_STATUS {
    STATUS_NONE,
    STATUS_PLAYING,
    STATUS_NOT_PLAYING,
    STATUS_YARVEL,  // has collected the whole penalty word
    STATUS_LEFT,
    STATUS_WATCHING,
};

// A player who has answered, bid or won, in the messages that say no more about them.
struct TablePlayer {
    std::string id;
    std::string name;
    std::string level;
};

// How a player has done in all games so far.
struct PlayerStatistics {
    std::string totalWins;
    std::string totalLosses;
    std::string winStreak;
    std::string lossStreak;
    std::string correctAnswers;
    std::string wrongAnswers;
};

// Everything that a message may say about a player. Most leave some of it empty.
struct YarvelPlayerStruct {
    std::string sender;  // as a full JID
    std::string playerId;
    std::string name;
    std::string total;  // how many now sit at the table
    std::string level;
    std::string money;
    std::string xp;
    std::string nextXp;
    std::string favGenre;
    std::string penaltyLetters;
    PlayerStatistics statistics;
    std::string title;
    std::string maxChips;
    std::string error;
    std::string trophy;
    std::vector<std::string> achievements;  // their ids
    PLAYER_STATUS status = STATUS_NONE;
};

// A player who sits down at a table, or sits there already, as the table's model takes it in.
struct CPPPlayerInfo {
    std::string tableId;  // the table that said so
    std::string playerId;
    std::string money;
    std::string level;
    std::string playerName;
    std::string xp;
    std::string yarvelLetters;     // the penalty letters collected so far
    std::string tablePlayerCount;  // how many now sit at the table
    std::string watching;          // "false": the status tells
    PlayerStatistics statistics;
    PLAYER_STATUS status = STATUS_NONE;
};

CPPPlayerInfo PlayerInfoOf(const YarvelPlayerStruct& player);

// A player at a party has been let into the game, or not.
struct ActivatePlayerStruct {
    PLAYER_STATUS status = STATUS_NONE;
    std::string money;
    std::string activate;  // "true" when let in
    std::string player;    // a JID
    std::string error;
    std::string sender;  // the table's id
    std::string worstString;
};

struct VcardInfoForWebStruct {
    std::vector<std::string> cards;
    std::string error;
};

struct ImageURLStruct {
    std::string image;  // the link of the player's picture
    std::string jid;
    std::string error;
};
