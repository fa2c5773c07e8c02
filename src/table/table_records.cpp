/*
 * Turns a question from the server into the record that the table stores, and decides whether a
 * result belongs to that record. Both forms of isResultOf() hand their data to matchesQuestion(),
 * which prefers the IDs, falls back on the answers, and accepts the result if it can compare
 * neither.
 */
#include "table/table_records.h"

#include "platform/text/lower_case.h"
#include "protocol/game/results.h"

namespace {

// Works on its own copy, so the server's question keeps its full list.
std::vector<YarvelOption> withoutEmptyOptions(std::vector<YarvelOption> options) {
    std::erase_if(options, [](const YarvelOption& option) { return option.text.empty(); });
    return options;
}

bool matchesQuestion(const TableQuestion& question, const std::string& questionId, const std::string& correctAnswer) {
    // Two known IDs settle the matter: "7" and "8" give false, even if both questions have the
    // answer "True".
    if (!questionId.empty() && !question.questionId.empty()) return questionId == question.questionId;
    if (correctAnswer.empty() || question.correctAnswer.empty()) return true;
    return isSameAnswer(correctAnswer, question.correctAnswer);
}

}  // namespace

bool isSameAnswer(std::string_view first, std::string_view second) {
    return quobi::toLowerCase(std::string(first)) == quobi::toLowerCase(std::string(second));
}

bool isResultOf(const TableQuestion& question, const YarvelRoundResultStruct& result) {
    // Takes the answer from the first player's entry. Without players it passes "", so the result
    // matches unless both IDs are known and differ.
    return matchesQuestion(question, result.questionId,
                           result.players.empty() ? "" : result.players.front().correctAnswer);
}

bool isResultOf(const TableQuestion& question, const YarvelTournamentRoundResult& result) {
    return matchesQuestion(question, "", result.correctAnswer);
}

TableQuestion makeTableQuestion(const YarvelQuestion& question) {
    // The designated initialisers must follow the order in which TableQuestion declares its
    // fields.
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
            // The total time is missing in questions that have just begun. Their `timeout` is the total time.
            .questionTotalTimeout = question.totalTimeoutSeconds != 0 ? question.totalTimeoutSeconds : question.timeout,
            .questionUtcTimeout = question.answerDeadlineUtc,
            .options = withoutEmptyOptions(question.options),
            .alternateOptions = withoutEmptyOptions(question.alternateOptions),
            .correctAnswer = question.correctAnswer,
            .polledAnswer = question.polledAnswer,
            .previousAnswer = question.previousAnswer};
}
