/*
 * Compares answers by the text of the options. findOptionIndex() maps a text to an option,
 * judgeAnswer() builds on it, and the choice for "50-50" builds on judgeAnswer(), so they agree on
 * which option is correct.
 */
#include "play/rules/answers.h"

#include <algorithm>
#include <functional>

#include "table/table_records.h"

std::optional<std::size_t> findOptionIndex(const std::vector<YarvelOption>& options, std::string_view text) {
    const auto isExactMatch = [text](const YarvelOption& option) { return option.text == text; };
    const auto isSimilar = [text](const YarvelOption& option) { return isSameAnswer(option.text, text); };
    auto found = std::ranges::find_if(options, isExactMatch);
    // The exact search runs first, because two options may differ only in case. With "Polish" and
    // "polish", the text "polish" gives index 1, not 0.
    if (found == options.end()) found = std::ranges::find_if(options, isSimilar);
    if (found == options.end()) return std::nullopt;
    return found - options.begin();
}

Verdict judgeAnswer(const std::vector<YarvelOption>& options, std::string_view pressedOption,
                    std::string_view correctAnswer) {
    if (pressedOption.empty()) return Verdict::NotAnswered;
    const auto correctIndex = findOptionIndex(options, correctAnswer);
    // If the correct answer matches no option, every pressed option is wrong.
    return correctIndex && options[*correctIndex].text == pressedOption ? Verdict::Right : Verdict::Wrong;
}

Verdict parseVerdict(std::string_view answerCorrect) {
    if (answerCorrect == "notanswered") return Verdict::NotAnswered;
    return answerCorrect == "true" ? Verdict::Right : Verdict::Wrong;
}

std::vector<std::string> chooseFiftyFiftyOptions(const std::vector<YarvelOption>& options,
                                                 std::string_view correctAnswer, const std::string& questionId) {
    std::vector<std::string> wrong;
    for (const YarvelOption& option : options) {
        if (judgeAnswer(options, option.text, correctAnswer) == Verdict::Wrong) wrong.push_back(option.text);
    }
    // The key depends only on the question and the text, so the order of the options on the screen
    // does not affect the choice.
    const auto sortKey = [&questionId](const std::string& text) { return std::hash<std::string>{}(questionId + text); };
    std::ranges::sort(wrong, {}, sortKey);
    if (wrong.size() > 2) wrong.resize(2);
    return wrong;
}
