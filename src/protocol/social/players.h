#pragma once

#include <string>
#include <vector>

// Records about players. Those from the server are created on the XMPP thread and passed to the main thread.

// The role of a player in the current game at a table.
enum PLAYER_STATUS {
    STATUS_NONE,
    STATUS_PLAYING,
    STATUS_NOT_PLAYING,
    STATUS_YARVEL,  // has collected the whole penalty word
    STATUS_LEFT,
    STATUS_WATCHING,
};

// A player in messages about answers, bids and results.
struct TablePlayer {
    std::string id;
    std::string name;
    std::string level;
};

// Statistics about all games that a player has played.
struct PlayerStatistics {
    std::string totalWins;
    std::string totalLosses;
    std::string winStreak;
    std::string lossStreak;
    std::string correctAnswers;
    std::string wrongAnswers;
};

// The data about a player. Each message contains only a part of it.
struct YarvelPlayerStruct {
    std::string sender;  // JID of the sender, possibly with a resource; may be empty
    std::string playerId;
    std::string name;
    std::string total;  // number of players at the table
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
    std::vector<std::string> achievements;  // IDs
    PLAYER_STATUS status = STATUS_NONE;
};

// A player who joins a table or already sits there, in the form that the table's model expects.
struct CPPPlayerInfo {
    std::string tableId;  // JID of the table, possibly with a resource; may be empty
    std::string playerId;
    std::string money;
    std::string level;
    std::string playerName;
    std::string xp;
    std::string yarvelLetters;     // penalty letters collected so far
    std::string tablePlayerCount;  // number of players at the table
    std::string isWatchingText;    // unused; the table's model reads `status` instead
    PlayerStatistics statistics;
    PLAYER_STATUS status = STATUS_NONE;
};

CPPPlayerInfo MakePlayerInfo(const YarvelPlayerStruct& player);

// Reports whether a player at the table takes part in the game or only watches it.
struct ActivatePlayerStruct {
    PLAYER_STATUS status = STATUS_NONE;
    std::string money;
    std::string activate;  // "true" if the player takes part
    std::string player;    // JID of the player
    std::string error;
    std::string sender;  // the table's ID
    std::string worstString;
};

struct VcardInfoForWebStruct {
    std::vector<std::string> vcards;
    std::string error;
};

struct ImageURLStruct {
    std::string image;  // URL of the player's picture
    std::string jid;
    std::string error;
};
