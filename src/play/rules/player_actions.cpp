#include "play/rules/player_actions.h"

#include "engine/device/settings.h"
#include "platform/settings_keys.h"
#include "platform/text/split_text.h"

using engine::settings;

namespace {

constexpr char kSeparator[] = "|";

// Returns the value that was saved for this question, or "". Each saved value ends with the separator and the id of its
// question.
std::string loadSavedValue(const std::string& questionId, const char* key) {
    const std::string stored = settings().getText(key);
    // Searches from the end, because the text of an option may contain the separator, too.
    const std::size_t end = stored.rfind(kSeparator);
    const bool isSameQuestion = end != std::string::npos && !questionId.empty() && stored.substr(end + 1) == questionId;
    return isSameQuestion ? stored.substr(0, end) : "";
}

}  // namespace

void PlayerActions::resetUnlessSameGame(const std::string& tableId, bool hasJoinedRunningGame) {
    if (!hasJoinedRunningGame || settings().getText(keys::kTableId) != tableId) {
        *this = {};
        save();
    }
    settings().setText(keys::kTableId, tableId);
}

void PlayerActions::loadForQuestion(const std::string& questionId) {
    questionId_ = questionId;
    pressedOption_ = loadSavedValue(questionId, keys::kOptionPressed);
    const std::string used = loadSavedValue(questionId, keys::kPowerUpsUsed);
    usedPowerUps_ = used.empty() ? std::vector<std::string>() : quobi::splitText(used, kSeparator);
    save();
}

void PlayerActions::setPressedOption(const std::string& option) {
    pressedOption_ = option;
    save();
}

void PlayerActions::addUsedPowerUp(const std::string& powerUp) {
    usedPowerUps_.push_back(powerUp);
    save();
}

void PlayerActions::save() const {
    std::string used;
    for (const std::string& powerUp : usedPowerUps_) used += powerUp + kSeparator;
    settings().setText(keys::kPowerUpsUsed, used.empty() ? "" : used + questionId_);
    settings().setText(keys::kOptionPressed, pressedOption_.empty() ? "" : pressedOption_ + kSeparator + questionId_);
}
