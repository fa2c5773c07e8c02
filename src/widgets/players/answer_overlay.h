#pragma once

// What a holder shows of its player's answer to the open question.
enum ANSWER_OVERLAY {
    ANSWER_OVERLAY_ANSWERED = 1,
    ANSWER_OVERLAY_CORRECT,
    ANSWER_OVERLAY_WRONG,  // or none was given
};
