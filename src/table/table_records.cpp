#include "table/table_records.h"

#include "platform/text/lower_case.h"
#include "platform/text/read_number.h"
#include "protocol/game/results.h"

namespace {

std::vector<YarvelOption> withoutEmpty(std::vector<YarvelOption> options) {
    std::erase_if(options, [](const YarvelOption& option) { return option.text.empty(); });
    return options;
}

bool isOf(const TableQuestion& question, const std::string& questionId, const std::string& correctAnswer) {
    if (!questionId.empty() && !question.questionId.empty()) return questionId == question.questionId;
    if (correctAnswer.empty() || question.correctAnswer.empty()) return true;
    return sameAnswer(correctAnswer, question.correctAnswer);
}

// Returns 0 if the result does not contain the number.
int questionsAsked(const YarvelTournamentRoundResult& result) {
    return result.playerResult ? quobi::readNumber(result.playerResult->questionsAsked) : 0;
}

}  // namespace

bool sameAnswer(std::string_view one, std::string_view other) {
    return quobi::lowerCase(std::string(one)) == quobi::lowerCase(std::string(other));
}

bool isResultOf(const TableQuestion& question, const YarvelRoundResultStruct& result) {
    return isOf(question, result.questionId, result.players.empty() ? "" : result.players.front().correctAnswer);
}

bool isResultOf(const TableQuestion& question, const YarvelTournamentRoundResult& result, int missed) {
    const bool isEarlier = questionsAsked(result) > 0 && questionsMissed(question, result) > missed;
    return !isEarlier && isOf(question, "", result.correctAnswer);
}

int questionsMissed(const TableQuestion& question, const YarvelTournamentRoundResult& itsResult) {
    return question.questionNumber - questionsAsked(itsResult);
}

TableQuestion asTableQuestion(const YarvelQuestion& question) {
    return {.questionId = question.id,
            .questionType = question.type,
            .questionTopic = question.topic,
            .questionClass = question.questionClass,
            .questionText = question.question,
            .questionLink = question.link,
            .questionVideoLink = question.videoLink,
            .questionPostable = question.postable,
            .questionDebugInfo = question.debugInfo,
            .extraQuestionType = question.extraQuestionType,
            .questionNumber = question.questionNumber,
            // The server sends the total time only if the question was already open when the player joined. Otherwise
            // the question has just begun, so `timeout` is the total time.
            .questionTotalTimeout = question.totalTimeout != 0 ? question.totalTimeout : question.timeout,
            .questionUtcTimeout = question.utcTimeout,
            .options = withoutEmpty(question.options),
            .alternateOptions = withoutEmpty(question.alternateOptions),
            .correctAnswer = question.correctAnswer,
            .polledAnswer = question.polledAnswer,
            .previousAnswer = question.previousAnswer};
}
