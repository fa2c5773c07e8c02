#include "play/rules/question_stage.h"

#include <algorithm>

bool isExtraQuestion(const TableQuestion& question) {
    return question.extraQuestionType == "ad" || question.extraQuestionType == "survey";
}

bool mayAnswer(PLAYER_STATUS player, const TableQuestion& question) {
    return player == STATUS_PLAYING || isExtraQuestion(question);
}

bool mayUsePowerUps(PLAYER_STATUS player, const TableQuestion& question) {
    return player == STATUS_PLAYING && !isExtraQuestion(question);
}

bool hasPoll(const TableQuestion& question) {
    const auto isPolled = [&](const YarvelOption& option) { return sameAnswer(option.text, question.polledAnswer); };
    return std::ranges::any_of(question.options, isPolled);
}
