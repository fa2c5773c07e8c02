#pragma once

// The marks on a player's picture that show the state of the player's answer to the current question.
enum ANSWER_OVERLAY {
    ANSWER_OVERLAY_ANSWERED = 1,
    ANSWER_OVERLAY_CORRECT,
    ANSWER_OVERLAY_WRONG,  // wrong or missing answer
};
