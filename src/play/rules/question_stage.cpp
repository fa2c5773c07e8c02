/*
 * Derives what a player may do from their status and the kind of question.
 */
#include "play/rules/question_stage.h"

#include "play/rules/answers.h"

bool isExtraQuestion(const TableQuestion& question) {
    return question.extraQuestionType == "ad" || question.extraQuestionType == "survey";
}

bool canAnswer(PLAYER_STATUS playerStatus, const TableQuestion& question) {
    return playerStatus == STATUS_PLAYING || isExtraQuestion(question);
}

bool canUsePowerUps(PLAYER_STATUS playerStatus, const TableQuestion& question) {
    return playerStatus == STATUS_PLAYING && !isExtraQuestion(question);
}

// The polled answer must match one of the options, though its case may differ.
bool hasPublicPollResult(const TableQuestion& question) {
    return findOptionIndex(question.options, question.polledAnswer).has_value();
}
