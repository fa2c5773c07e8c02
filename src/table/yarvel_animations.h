#pragma once

#include "table/table_payload.h"

// What the model tells the running scene, each with the record that it carries.
enum class UiEvent {
    Question = 9031,               // YarvelQuestion
    Answer = 9032,                 // YarvelAnswer
    TableShown = 9043,             // none: the scene is to build itself from the model
    RoundResult = 9045,            // YarvelRoundResultStruct
    GameResult = 9046,             // YarvelGameResult
    GameInfo = 9047,               // YarvelGameInfo
    PlayerJoined = 9048,           // YarvelPlayer
    PlayerLeft = 9049,             // CPPLeaveTableReceived
    BiddingCategories = 9058,      // YarvelBiddingCategory
    BidReceived = 9059,            // YarvelBidReceived
    FinalCategories = 9060,        // YarvelFinalCategories
    TournamentRoundResult = 9061,  // YarvelTournamentRoundResult

    // Spare: nothing raises these.
    AvatarDownloaded = 9002,
    PlayerInfo = 9008,
    PlayerInfoFailed = 9009,
};

// One such event.
struct YarvelAnimations {
    UiEvent eventCode;
    TablePayload payload;
};
