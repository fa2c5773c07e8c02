#include "play/rules/own_moves.h"

#include "engine/device/settings.h"
#include "platform/settings_keys.h"
#include "platform/text/split_text.h"

using engine::settings;

namespace {

constexpr char kSeparator[] = "|";

// Returns the value that was saved for this question, or "". Each saved value ends with the separator and the id of its
// question.
std::string keptOf(const std::string& questionId, const char* key) {
    const std::string stored = settings().getText(key);
    // Searches from the end, because the text of an option may contain the separator, too.
    const std::size_t end = stored.rfind(kSeparator);
    const bool isOfThis = end != std::string::npos && !questionId.empty() && stored.substr(end + 1) == questionId;
    return isOfThis ? stored.substr(0, end) : "";
}

}  // namespace

void OwnMoves::sitDownAt(const std::string& tableId, bool isBackInGame) {
    if (!isBackInGame || settings().getText(keys::kTableId) != tableId) {
        *this = {};
        keep();
    }
    settings().setText(keys::kTableId, tableId);
}

void OwnMoves::turnTo(const std::string& questionId) {
    questionId_ = questionId;
    pressed_ = keptOf(questionId, keys::kOptionPressed);
    const std::string used = keptOf(questionId, keys::kPowerUpsUsed);
    powerUps_ = used.empty() ? std::vector<std::string>() : quobi::splitText(used, kSeparator);
    keep();
}

void OwnMoves::press(const std::string& option) {
    pressed_ = option;
    keep();
}

void OwnMoves::use(const std::string& powerUp) {
    powerUps_.push_back(powerUp);
    keep();
}

void OwnMoves::keep() const {
    std::string used;
    for (const std::string& powerUp : powerUps_) used += powerUp + kSeparator;
    settings().setText(keys::kPowerUpsUsed, used.empty() ? "" : used + questionId_);
    settings().setText(keys::kOptionPressed, pressed_.empty() ? "" : pressed_ + kSeparator + questionId_);
}
