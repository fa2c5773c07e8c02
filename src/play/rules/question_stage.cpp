#include "play/rules/question_stage.h"

#include "play/rules/answers.h"

bool isExtraQuestion(const TableQuestion& question) {
    return question.extraQuestionType == "ad" || question.extraQuestionType == "survey";
}

bool mayAnswer(PLAYER_STATUS player, const TableQuestion& question) {
    return player == STATUS_PLAYING || isExtraQuestion(question);
}

bool mayUsePowerUps(PLAYER_STATUS player, const TableQuestion& question) {
    return player == STATUS_PLAYING && !isExtraQuestion(question);
}

bool hasPoll(const TableQuestion& question) { return findOption(question.options, question.polledAnswer).has_value(); }
