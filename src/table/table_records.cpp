#include "table/table_records.h"

namespace {

std::vector<YarvelOption> withoutEmpty(std::vector<YarvelOption> options) {
    std::erase_if(options, [](const YarvelOption& option) { return option.text.empty(); });
    return options;
}

}  // namespace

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
            // Only a question that was open before the player came lasts longer than the time left.
            .questionTotalTimeout = question.totalTimeout != 0 ? question.totalTimeout : question.timeout,
            .questionUtcTimeout = question.utcTimeout,
            .options = withoutEmpty(question.options),
            .alternateOptions = withoutEmpty(question.alternateOptions),
            .correctAnswer = question.correctAnswer,
            .polledAnswer = question.polledAnswer,
            .previousAnswer = question.previousAnswer};
}
