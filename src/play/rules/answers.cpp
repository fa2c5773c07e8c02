#include "play/rules/answers.h"

#include <algorithm>
#include <functional>

#include "table/table_records.h"

std::optional<std::size_t> findOption(const std::vector<YarvelOption>& options, std::string_view text) {
    const auto isWrittenSo = [text](const YarvelOption& option) { return option.text == text; };
    const auto isSimilar = [text](const YarvelOption& option) { return sameAnswer(option.text, text); };
    auto found = std::ranges::find_if(options, isWrittenSo);
    if (found == options.end()) found = std::ranges::find_if(options, isSimilar);
    if (found == options.end()) return std::nullopt;
    return found - options.begin();
}

Verdict judgeAnswer(const std::vector<YarvelOption>& options, std::string_view pressed,
                    std::string_view correctAnswer) {
    if (pressed.empty()) return Verdict::NotAnswered;
    const auto right = findOption(options, correctAnswer);
    return right && options[*right].text == pressed ? Verdict::Right : Verdict::Wrong;
}

Verdict readVerdict(std::string_view answerCorrect) {
    if (answerCorrect == "notanswered") return Verdict::NotAnswered;
    return answerCorrect == "true" ? Verdict::Right : Verdict::Wrong;
}

std::vector<std::string> drawFiftyFifty(const std::vector<YarvelOption>& options, std::string_view correctAnswer,
                                        const std::string& questionId) {
    std::vector<std::string> wrong;
    for (const YarvelOption& option : options) {
        if (judgeAnswer(options, option.text, correctAnswer) == Verdict::Wrong) wrong.push_back(option.text);
    }
    const auto lot = [&questionId](const std::string& text) { return std::hash<std::string>{}(questionId + text); };
    std::ranges::sort(wrong, {}, lot);
    if (wrong.size() > 2) wrong.resize(2);
    return wrong;
}
