#pragma once

#include <string>
#include <vector>

#include "table/table_payload.h"

// What has come from the table and waits for the model.
struct IncomingNetworkEvent {
    enum class Type {
        AvatarDownloaded = 0,
        PlayerInfo = 1,
        PlayerInfoFailed = 2,
        GiftBought = 4,
        GiftFailed = 5,
        TableShown = 11,
        PlayerLeft = 13,  // CPPLeaveTableReceived
        LeaveConfirmed = 14,
        LeaveFailed = 15,
        Urgent = 16,  // this and the next are never held back
        UrgentFailed = 17,
        ThemeBought = 29,
        ThemeFailed = 30,
        Question = 31,  // YarvelQuestion
        Answer = 32,    // YarvelAnswer
        AnswerTaken = 33,
        AnswerFailed = 34,
        RoundResult = 41,   // YarvelRoundResults
        GameResult = 42,    // YarvelGameResult
        TableClosed = 43,   // YarvelTableUpdate
        GameInfo = 44,      // YarvelGameInfo
        PlayerJoined = 45,  // CPPPlayerInfo
        PlayerLeaving = 46,
        BiddingCategories = 55,      // YarvelBiddingCategory
        BidReceived = 56,            // YarvelBidReceived
        FinalCategories = 57,        // YarvelFinalCategories
        TournamentRoundResult = 58,  // YarvelTournamentRoundResult
    };

    Type type;
    TablePayload payload;
};

// What the player asks of the table, until it is sent.
struct OutgoingNetworkEvent {
    enum class Type {
        None = 0,
        PlayerInfo = 2,
        Gift = 3,
        BlockChat = 4,
        UnblockChat = 5,
        Theme = 6,
        Answer = 7,
        Bid = 8,
        Leave = 9,
    };

    Type type = Type::None;
    std::string targetId;  // of a player or a question
    std::string answerText;
    std::string extraText;
    std::vector<YarvelCategoryBids> bids;
    bool finalBid = false;
    std::string giftFirst;
    std::string giftSecond;
    bool giftFlag = false;
};
