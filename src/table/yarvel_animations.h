#pragma once

#include "table/table_payload.h"

// The events that the table's model sends to the running scene. The comments name the record in each event's payload.
enum class UiEvent {
    Question = 9031,               // YarvelQuestion
    Answer = 9032,                 // YarvelAnswer
    TableShown = 9043,             // no record: the scene rebuilds itself from the model
    RoundResult = 9045,            // YarvelRoundResultStruct
    GameResult = 9046,             // YarvelGameResult
    GameInfo = 9047,               // YarvelGameInfo
    PlayerJoined = 9048,           // YarvelPlayer
    PlayerLeft = 9049,             // CPPLeaveTableReceived
    BiddingCategories = 9058,      // YarvelBiddingCategory
    BidReceived = 9059,            // YarvelBidReceived
    FinalCategories = 9060,        // YarvelFinalCategories
    TournamentRoundResult = 9061,  // YarvelTournamentRoundResult

    // Spare: the model never sends these events.
    AvatarDownloaded = 9002,
    PlayerInfo = 9008,
    PlayerInfoFailed = 9009,
};

// An event for the running scene, with its record.
struct YarvelAnimations {
    UiEvent eventCode;
    TablePayload payload;
};
