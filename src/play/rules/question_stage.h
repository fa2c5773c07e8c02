#pragma once

#include "protocol/social/players.h"
#include "table/table_records.h"

// The stage of the question on the board, as the player sees it. Usually a question passes through these stages:
//
//     AwaitingOptions, Answerable, Answered, AllAnswered, Revealed, SlidingOut, Feedback
//
// - ReadOnly replaces Answerable for players who cannot answer.
// - The second chance leads from Answered or AllAnswered back to Answerable.
// - If the time is up before the result arrives, the answer is revealed early, and the stage is RevealedEarly. In a
//   relearning game, this happens as soon as the player has answered.
// - If the result arrives during the early reveal, the next stage is Revealed.
// - If the early reveal ends without a result, the next stage is EarlyRevealShown. In a tournament, the result
//   then leads to SlidingOut. In other games, the result does not change the stage.
// - The next question may arrive in any stage.
enum class QuestionStage {
    AwaitingOptions,   // the options are not shown yet, or there is no question
    ReadOnly,          // the player sees the options, but does not take part in the game
    Answerable,        // the player can press an option
    Answered,          // the player has answered, but perhaps not all others
    AllAnswered,       // the countdown has stopped, because everybody has answered
    RevealedEarly,     // the game has revealed the answer before the result arrived
    EarlyRevealShown,  // the early reveal has ended without a result
    Revealed,
    SlidingOut,
    Feedback,
};

// Returns whether the question is an advertisement or a survey. Everybody can answer it, but power-ups cannot be used.
bool isExtraQuestion(const TableQuestion& question);

bool canAnswer(PLAYER_STATUS playerStatus, const TableQuestion& question);
bool canUsePowerUps(PLAYER_STATUS playerStatus, const TableQuestion& question);
// Returns whether the power-up "public poll" has a result for this question.
bool hasPublicPollResult(const TableQuestion& question);
