#pragma once

#include "table/table_event_payload.h"

// An event that the table's model applies. Most events come from the server.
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

        // The following events are unused so far.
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
