#include "play/rules/question_stage.h"

bool isExtraQuestion(const TableQuestion& question) {
    return question.extraQuestionType == "ad" || question.extraQuestionType == "survey";
}

bool mayAnswer(PLAYER_STATUS player, const TableQuestion& question) {
    return player == STATUS_PLAYING || isExtraQuestion(question);
}

bool mayUsePowerUps(PLAYER_STATUS player, const TableQuestion& question) {
    return player == STATUS_PLAYING && !isExtraQuestion(question);
}
