#pragma once

#include "table/table_event_payload.h"

// An event from the table's server that waits until the model applies it.
struct IncomingNetworkEvent {
    enum class Type {
        TableShown = 11,
        PlayerLeft = 13,             // payload: CPPLeaveTableReceived
        Question = 31,               // payload: YarvelQuestion
        Answer = 32,                 // payload: YarvelAnswer
        RoundResult = 41,            // payload: YarvelRoundResultStruct
        GameResult = 42,             // payload: YarvelGameResult
        TableClosed = 43,            // payload: YarvelTableUpdate
        GameInfo = 44,               // payload: YarvelGameInfo
        PlayerJoined = 45,           // payload: CPPPlayerInfo
        BiddingCategories = 55,      // payload: YarvelBiddingCategory
        BidReceived = 56,            // payload: YarvelBidReceived
        FinalCategories = 57,        // payload: YarvelFinalCategories
        TournamentRoundResult = 58,  // payload: YarvelTournamentRoundResult
        PlayerActivated = 59,        // payload: ActivatePlayerStruct

        // Unused so far, because the server never sends the following events.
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
        AnswerAccepted = 33,
        AnswerFailed = 34,
        PlayerLeaving = 46,
    };

    Type type;
    TableEventPayload payload;
};
