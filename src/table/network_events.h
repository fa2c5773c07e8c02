#pragma once

#include "table/table_payload.h"

// An event from the table's server that waits until the model applies it. The comments name the record in each event's
// payload.
struct IncomingNetworkEvent {
    enum class Type {
        TableShown = 11,
        PlayerLeft = 13,             // CPPLeaveTableReceived
        Question = 31,               // YarvelQuestion
        Answer = 32,                 // YarvelAnswer
        RoundResult = 41,            // YarvelRoundResultStruct
        GameResult = 42,             // YarvelGameResult
        TableClosed = 43,            // YarvelTableUpdate
        GameInfo = 44,               // YarvelGameInfo
        PlayerJoined = 45,           // CPPPlayerInfo
        BiddingCategories = 55,      // YarvelBiddingCategory
        BidReceived = 56,            // YarvelBidReceived
        FinalCategories = 57,        // YarvelFinalCategories
        TournamentRoundResult = 58,  // YarvelTournamentRoundResult

        // Spare: the server never sends these events.
        AvatarDownloaded = 0,
        PlayerInfo = 1,
        PlayerInfoFailed = 2,
        GiftBought = 4,
        GiftFailed = 5,
        LeaveConfirmed = 14,
        LeaveFailed = 15,
        Urgent = 16,
        UrgentFailed = 17,
        ThemeBought = 29,
        ThemeFailed = 30,
        AnswerTaken = 33,
        AnswerFailed = 34,
        PlayerLeaving = 46,
    };

    Type type;
    TablePayload payload;
};
