#pragma once

#include "table/table_event_payload.h"

// The events that the table's model sends to the running scene.
enum class UiEvent {
    Question = 9031,               // payload: YarvelQuestion
    Answer = 9032,                 // payload: YarvelAnswer
    TableShown = 9043,             // no payload: the scene shows the current state of the model
    RoundResult = 9045,            // payload: YarvelRoundResultStruct
    GameResult = 9046,             // payload: YarvelGameResult
    GameInfo = 9047,               // payload: YarvelGameInfo
    PlayerJoined = 9048,           // payload: YarvelPlayer
    PlayerLeft = 9049,             // payload: CPPLeaveTableReceived
    BiddingCategories = 9058,      // payload: YarvelBiddingCategory
    BidReceived = 9059,            // payload: YarvelBidReceived
    FinalCategories = 9060,        // payload: YarvelFinalCategories
    TournamentRoundResult = 9061,  // payload: YarvelTournamentRoundResult

    // The following events are unused so far, but kept for later features.
    AvatarDownloaded = 9002,
    PlayerInfo = 9008,
    PlayerInfoFailed = 9009,
};

// An event for the running scene, with its data.
struct YarvelAnimations {
    UiEvent eventCode;
    TableEventPayload payload;
};
