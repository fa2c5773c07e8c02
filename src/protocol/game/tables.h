#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "protocol/game/bids.h"
#include "protocol/game/power_ups.h"
#include "protocol/game/questions.h"
#include "protocol/social/players.h"

// Records about the state of a table and its changes. They are created on the XMPP thread and passed to the main
// thread.

// The complete state of a table, which a player receives after joining it.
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
    std::optional<YarvelQuestion> question;                // set while a question is open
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

// Reports that a table has been closed.
struct YarvelTableUpdate {
    bool kill = false;
    std::string sender;   // full JID of the table
    std::string message;  // reason for closing the table
};

// Reports that a player has left a table. If this player was the owner, `tableOwner` is the new owner.
struct SeatUpdate {
    std::string leave;   // player who has left
    std::string sender;  // full JID of the table
    std::string tableOwner;
};

// The ticket price that a player has paid to take part in the game.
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
    std::string sender;  // full JID of the table
    std::string error;
};

// The table's confirmation that the player stays for the next game, or leaves.
struct StandUpTableStruct {
    std::string sender;  // full JID of the table
    std::string error;
};

}  // namespace game_tasks
