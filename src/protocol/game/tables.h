#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "protocol/game/bids.h"
#include "protocol/game/power_ups.h"
#include "protocol/game/questions.h"
#include "protocol/social/players.h"

// Records about the state of a table and its changes. Those from the server are created on the XMPP thread and passed
// to the main thread.

// The complete state of a table. A player receives it, for example, after joining the table.
struct YarvelTableInfoStruct {
    std::string tableJid;  // the table's ID
    std::string name;
    std::string type;  // type of the game
    std::string tableState;
    std::string playerCount;
    std::string maxPlayers;
    std::string ticketCost;
    std::string entryKey;
    std::int64_t maxNumOfQuestions = 0;  // number of questions in a game
    // End of the table's current state, in seconds on the clock of talk_base::Time(). 0 if the state has no time limit.
    std::int64_t timeoutAt = 0;
    std::int64_t relearningTotalTime = 0;     // in seconds
    std::int64_t relearningTotalUtcTime = 0;  // end time in seconds on the server's clock
    std::string link;
    std::string adProvider;
    std::vector<PowerUPStruct> powerUps;
    std::optional<YarvelQuestion> question;                // set during a question and its feedback
    std::optional<YarvelBiddingCategory> biddingCategory;  // set during the bidding
    std::string money;
    std::string energy;
    std::vector<YarvelPlayerStruct> players;
    std::string tableInvitePassword;
    std::string tableOwner;
    std::string partyName;
    std::string tournamentName;
    std::string tournamentId;
    std::string playerRank = "0";
    std::string questionAsked = "0";
    std::string questionCorrect = "0";
    std::string themeUrl;
    std::string themeCloudUrl;
    std::string bgUrl;
    std::string housing1Url;
    std::string housing2Url;
};

// Reports that the table has been closed or has removed the player, if `kill` is true. The game ignores other updates.
struct YarvelTableUpdate {
    bool kill = false;
    std::string sender;   // JID of the table, possibly with a resource
    std::string message;  // text for the player; may be empty
};

// Reports that a player has left a table. If this player was the owner, `tableOwner` is the new owner.
struct SeatUpdate {
    std::string leave;   // player who has left
    std::string sender;  // JID of the table, possibly with a resource
    std::string tableOwner;
};

// The ticket price that a player pays to take part in the game.
struct YarvelBootToPlayerStruct {
    std::string playerId;
    std::string ticketCost;
};

// Reports that a game begins.
struct YarvelGameInfo {
    std::string sender;       // the table's ID
    std::string dMaxPlayers;  // number of players in the game
    std::string maxPlayers;
    std::int64_t timeout = 0;
    std::int64_t maxNumOfQuestions = 0;  // number of questions in the game
    std::string ticketCost;
    std::string totalPot;
    std::vector<YarvelBootToPlayerStruct> players;
};

namespace game_tasks {

struct LeaveTableStruct {
    std::string sender;  // JID of the table, possibly with a resource
    std::string error;
};

// The table's reply after the player has decided whether to stay for the next game.
struct StandUpTableStruct {
    std::string sender;  // JID of the table, possibly with a resource
    std::string error;
};

}  // namespace game_tasks
