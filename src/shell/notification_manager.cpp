#include "shell/notification_manager.h"

#include "table/same_address.h"

namespace {

using View = IncomingNotificationView;

constexpr std::size_t kMostTexts = 3;
constexpr char kOnline[] = "is online";
constexpr char kOffline[] = "is offline";

// The user's name begins with three letters that tell the kind of account.
bool namesAnAccount(const std::string& playerId) {
    const auto nameLength = playerId.find('@');
    return nameLength != std::string::npos && nameLength > 3;
}

}  // namespace

NotificationManager* NotificationManager::getInstance() {
    static auto* const instance = new NotificationManager;
    return instance;
}

void NotificationManager::destruct() {
    getInstance()->removeAllNotifications();
    getInstance()->challengeViews_.forgetAll();
}

void NotificationManager::showIncomingMessageView(const std::string& text, int seconds, bool persist) {
    if (persist) textViews_.remember(text, [=, this] { showIncomingMessageView(text, seconds, true); });
    if (iscurrentlyOnDisplay(text) || !filterForOnlineOfflineRepeatedMessages(text, seconds)) return;
    if (textViews_.views().size() == kMostTexts) return replaceText(*textViews_.views().front(), text, seconds);
    textViews_.add(NOTIFICATION_TYPE_STANDARD,
                   [&](View& view, View::Place place) { view.showIncomingNotification(text, seconds, place); });
}

bool NotificationManager::filterForOnlineOfflineRepeatedMessages(const std::string& text, int seconds) {
    const auto nameLength = std::min(text.find(kOnline), text.find(kOffline));
    if (nameLength == std::string::npos) return true;
    for (const char* presence : {kOnline, kOffline}) {
        if (View* banner = textViews_.find(text.substr(0, nameLength) + presence)) {
            replaceText(*banner, text, seconds);
            return false;
        }
    }
    return true;
}

// The old text is forgotten, or it would come back in the next scene, when it is no longer true.
void NotificationManager::replaceText(View& banner, const std::string& text, int seconds) {
    textViews_.forget(banner.getMessage());
    banner.updateNotification(text, seconds);
    autoAdjustNotificationsFor(textViews_);
}

void NotificationManager::showChallengeNotification(const std::string& playerId, const std::string& message,
                                                    const std::string& pictureUrl, const std::string& tableId,
                                                    bool persist, Answer onAnswer) {
    if (!persist) return;
    challengeViews_.remember(tableId, [=, this] {
        if (namesAnAccount(playerId)) showChallengeNotification(playerId, message, pictureUrl, tableId, true, onAnswer);
    });
    if (isChallengeCurrentlyOnDisplay(tableId)) return;
    challengeViews_.add(NOTIFICATION_TYPE_STANDARD, [&](View& view, View::Place place) {
        view.showChallengeNotification(playerId, message, tableId, place, onAnswer);
    });
}

void NotificationManager::showTournamentNotification(const std::string& message, const std::string& popupMessage,
                                                     const std::string& entryKey, bool persist, Answer onAnswer) {
    if (persist) {
        tournamentViews_.remember(
            entryKey, [=, this] { showTournamentNotification(message, popupMessage, entryKey, true, onAnswer); });
        if (isTournamentNotificationCurrentlyOnDisplay(entryKey)) return;
    }
    tournamentViews_.add(NOTIFICATION_TYPE_TOURNAMENT, [&](View& view, View::Place place) {
        view.showTournamentNotification(message, entryKey, place, onAnswer);
    });
}

void NotificationManager::showPersistingNotifications() {
    for (const NotificationStack* stack : {&challengeViews_, &textViews_, &messageViews_, &tournamentViews_}) {
        stack->showRemembered();
    }
}

void NotificationManager::updatePlayerAvatars(const std::string& pictureUrl, const std::string& playerId) {
    for (const auto& view : challengeViews_.views()) {
        if (sameAddress(view->getPlayerID(), playerId)) view->updatePlayerPicture(pictureUrl);
    }
}

void NotificationManager::removeTournamentNotification(const std::string& entryKey) {
    tournamentViews_.remove(entryKey);
    tournamentViews_.forget(entryKey);
}

void NotificationManager::removeAllNotifications() {
    challengeViews_.removeAll();
    for (NotificationStack* stack : {&textViews_, &messageViews_, &tournamentViews_}) {
        stack->removeAll();
        stack->forgetAll();
    }
}

void NotificationManager::showNotificationMessageWithCallBack(const std::string& message, int seconds, bool persist,
                                                              const std::string& imageUrl, Answer onAnswer) {
    const auto showAgain = [=, this] {
        showNotificationMessageWithCallBack(message, seconds, true, imageUrl, onAnswer);
    };
    if (persist) messageViews_.remember(message, showAgain);
    if (isNotificationsMessageWithCallbackOnDisplay(message)) return;
    messageViews_.add(NOTIFICATION_TYPE_STANDARD, [&](View& view, View::Place place) {
        place.yOffset += getTargetHeight();
        view.showIncomingNotificationWithCallBack(message, seconds, place, imageUrl, onAnswer);
    });
}
