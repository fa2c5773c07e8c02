#include "controller/overlays/banners.h"

#include "controller/base/current_screen.h"
#include "controller/screens/banner_board.h"
#include "controller/screens/screen_factory.h"
#include "platform/device/game_helper.h"

namespace roles {
namespace {

std::string shortened(const std::string& text) {
    constexpr unsigned kLongestWord = 12;
    constexpr int kLongestText = 150;
    const GameHelper& helper = *GameHelper::getInstance();
    return helper.getTrimmedStringWithRange(helper.trimWordsInStringToLength(text, kLongestWord), kLongestText);
}

bool tellsOfPresence(const std::string& text) {
    for (const char* word : {"online", "offline", "joined", "left"}) {
        if (text.find(word) != std::string::npos) return true;
    }
    return false;
}

}  // namespace

BannerBoard* Banners::board() const { return screen_.factory().banners(); }

void Banners::showNotificationMessage(const std::string& text, int seconds, bool persist) const {
    const std::string shown = shortened(text);
    if (screen_.runningPlay() && tellsOfPresence(shown)) return;
    if (auto* banners = board()) banners->showIncomingMessageView(shown, seconds, persist);
}

void Banners::showNotificationMessageFeedback(const std::string& sender, const std::string& message,
                                              const std::string& pictureUrl, const std::string& tableId, bool persist,
                                              BannerAnswer onAnswer) const {
    if (auto* banners = board()) {
        banners->showChallengeNotification(sender, shortened(message), pictureUrl, tableId, persist,
                                           std::move(onAnswer));
    }
}

void Banners::showTournamentNotificationMessageWithFeedback(const std::string& message, const std::string& popupMessage,
                                                            const std::string& entryKey, bool persist,
                                                            BannerAnswer onAnswer) const {
    if (auto* banners = board()) {
        banners->showTournamentNotification(shortened(message), popupMessage, entryKey, persist, std::move(onAnswer));
    }
}

void Banners::showPersistingNotifications() const {
    if (auto* banners = board()) banners->showPersistingNotifications();
}

void Banners::removeNotificationWithMessage(const std::string& text) const {
    if (auto* banners = board()) banners->removeNotificationMessageFor(shortened(text));
}

void Banners::removeChallengeNotificationWithMessage(const std::string& tableId) const {
    if (auto* banners = board()) banners->removeNotificationChallengeFor(tableId);
}

void Banners::removeTournamentNotification(const std::string& entryKey) const {
    if (auto* banners = board()) banners->removeTournamentNotification(entryKey);
}

void Banners::removeAllNotifications() const {
    if (auto* banners = board()) banners->removeAllNotifications();
}

void Banners::updateChallengerPicture(const std::string& playerId, const std::string& pictureUrl) const {
    BannerBoard* banners = board();
    if (banners && banners->pendingChallengeNotifications()) banners->updatePlayerAvatars(pictureUrl, playerId);
}

void Banners::removeNotificationWithMessageWithCallBack(const std::string& text) const {
    if (auto* banners = board()) banners->removeNotificationMessageWithCallBack(shortened(text));
}

}  // namespace roles
