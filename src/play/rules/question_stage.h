#pragma once

#include "protocol/social/players.h"
#include "table/table_records.h"

// Where the question on the board stands for the player.
//
//     Asked --> Open <--> Pressed ---> AllAnswered --+--> Revealed --> SlidingOut --> Rated --> Asked
//       |        ^                                   |       ^             ^
//       +--> Barred ---------------------------------+--> RevealedEarly --> SeenEarly
//
// The second chance leads back to Open, from AllAnswered too. From all that stand before the branch, the time's end
// leads to RevealedEarly and the result to Revealed. A result that comes after SeenEarly only has a tournament go on.
// The next question may come at any stage.
enum class QuestionStage {
    Asked,          // its options are yet to come; also while there is no question
    Barred,         // the options are up, but not for this player, unless they are let into the game
    Open,           // the player may press one
    Pressed,        // the others have time yet
    AllAnswered,    // the clock stands still
    RevealedEarly,  // from the game's own knowledge: the result is yet to come
    SeenEarly,      // the same, and there has been time to read it
    Revealed,
    SlidingOut,
    Rated,
};

// An advertisement or a survey: not counted, open to everybody, and without power-ups.
bool isExtraQuestion(const TableQuestion& question);

bool mayAnswer(PLAYER_STATUS player, const TableQuestion& question);
bool mayUsePowerUps(PLAYER_STATUS player, const TableQuestion& question);
// Whether "public poll" has something to tell.
bool hasPoll(const TableQuestion& question);
