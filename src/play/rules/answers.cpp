#include "play/rules/answers.h"

#include "engine/core/random.h"
#include "engine/device/settings.h"
#include "platform/settings_keys.h"
#include "table/table_records.h"

Verdict judgeAnswer(std::string_view pressed, std::string_view correctAnswer) {
    if (pressed.empty()) return Verdict::NotAnswered;
    return sameAnswer(pressed, correctAnswer) ? Verdict::Right : Verdict::Wrong;
}

Verdict readVerdict(std::string_view answerCorrect) {
    if (answerCorrect == "notanswered") return Verdict::NotAnswered;
    return answerCorrect == "true" ? Verdict::Right : Verdict::Wrong;
}

std::vector<std::size_t> drawFiftyFifty(const std::vector<std::string>& shownOptions, std::string_view correctAnswer) {
    std::vector<std::size_t> wrong;
    for (std::size_t slot = 0; slot < shownOptions.size(); ++slot) {
        if (judgeAnswer(shownOptions[slot], correctAnswer) == Verdict::Wrong) wrong.push_back(slot);
    }
    while (wrong.size() > 2) {
        const int spared = engine::randomInt(0, static_cast<int>(wrong.size()) - 1);
        wrong.erase(wrong.begin() + spared);
    }
    return wrong;
}

StoredPress StoredPress::load() {
    const std::string stored = engine::settings().getText(keys::kOptionPressed);
    // An option's text may hold the separator too.
    const std::size_t separator = stored.rfind('|');
    if (separator == std::string::npos) return {.text = stored};
    return {stored.substr(0, separator), stored.substr(separator + 1)};
}

void StoredPress::store() const {
    engine::settings().setText(keys::kOptionPressed, questionId.empty() ? text : text + "|" + questionId);
}

void StoredPress::forget() { StoredPress{}.store(); }
