#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "protocol/game/bids.h"
#include "protocol/game/power_ups.h"
#include "protocol/game/questions.h"
#include "protocol/social/players.h"

// A table's state and its changes. Plain records: read on the XMPP thread, then owned by whoever gets them on the main
// thread.

// The whole state of a table, for a player who has sat down at it.
struct YarvelTableInfoStruct {
    std::string tableJid;  // the table's id
    std::string name;
    std::string type;  // the kind of game
    std::string tableState;
    std::string playerCount;
    std::string maxPlayers;
    std::string ticketCost;
    std::string entryKey;
    std::int64_t maxNumOfQuestions = 0;       // in a round
    std::int64_t timeoutAt = 0;               // when this state ends, in seconds of talk_base::Time; 0 when open
    std::int64_t relearningTotalTime = 0;     // seconds
    std::int64_t relearningTotalUtcTime = 0;  // on the server's clock
    std::string link;
    std::string adProvider;
    std::vector<PowerUPStruct> powerUps;
    std::optional<YarvelQuestion> question;                // while it is being answered
    std::optional<YarvelBiddingCategory> biddingCategory;  // while it is being bid on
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

// A table closes.
struct YarvelTableUpdate {
    bool kill = false;
    std::string sender;   // the table, as a full JID
    std::string message;  // why
};

// A player has left a table; if that was its owner, there is a new one.
struct SeatUpdate {
    std::string leave;   // the player who has left
    std::string sender;  // the table, as a full JID
    std::string tableOwner;
};

// What a player has paid to take part.
struct YarvelBootToPlayerStruct {
    std::string playerId;
    std::string ticketCost;
};

// A game begins.
struct YarvelGameInfo {
    std::string sender;       // the table's id
    std::string dMaxPlayers;  // how many take part
    std::string maxPlayers;
    std::int64_t timeout = 0;
    std::int64_t maxNumOfQuestions = 0;  // in a round
    std::string ticketCost;
    std::string totalPot;
    std::vector<YarvelBootToPlayerStruct> players;
};

namespace game_tasks {

struct LeaveTableStruct {
    std::string sender;  // the table, as a full JID
    std::string error;
};

// The table knows whether the player stays for the next game.
struct StandUpTableStruct {
    std::string sender;  // the table, as a full JID
    std::string error;
};

}  // namespace game_tasks
