#include "shell/notification_manager.h"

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
    getInstance()->challenges_.forgetAll();
}

void NotificationManager::showIncomingMessageView(const std::string& text, int seconds, bool persist) {
    if (persist) texts_.remember(text, [=, this] { showIncomingMessageView(text, seconds, true); });
    if (iscurrentlyOnDisplay(text)) return;

    View* taker = bannerOfSamePresence(text);
    if (!taker && texts_.views().size() == kMostTexts) taker = texts_.views().front().get();
    if (taker) {
        // Or the text that has made way would come back in every scene, with no banner to end it.
        texts_.forget(taker->getMessage());
        taker->updateNotification(text);
        texts_.autoAdjustNotifications();
        return;
    }
    texts_.add(NOTIFICATION_TYPE_STANDARD,
               [&](View& view, View::Place place) { view.showIncomingNotification(text, seconds, place); });
}

// "Ada is offline" takes the place of "Ada is online", and the other way round.
IncomingNotificationView* NotificationManager::bannerOfSamePresence(const std::string& text) const {
    const auto nameLength = std::min(text.find(kOnline), text.find(kOffline));
    if (nameLength == std::string::npos) return nullptr;
    const std::string name = text.substr(0, nameLength);
    View* online = texts_.find(name + kOnline);
    return online ? online : texts_.find(name + kOffline);
}

void NotificationManager::showNotificationMessageWithCallBack(const std::string& message, int seconds, bool persist,
                                                              const std::string& imageUrl, Answer onAnswer) {
    const auto showAgain = [=, this] {
        showNotificationMessageWithCallBack(message, seconds, true, imageUrl, onAnswer);
    };
    if (persist) messages_.remember(message, showAgain);
    if (isNotificationsMessageWithCallbackOnDisplay(message)) return;
    messages_.add(NOTIFICATION_TYPE_STANDARD, [&](View& view, View::Place place) {
        place.yOffset += texts_.getTargetHeight();
        view.showIncomingNotificationWithCallBack(message, seconds, place, imageUrl, onAnswer);
    });
}

void NotificationManager::showChallengeNotification(const std::string& playerId, const std::string& message,
                                                    const std::string& pictureUrl, const std::string& tableId,
                                                    bool persist, Answer onAnswer) {
    if (!persist) return;
    challenges_.remember(tableId, [=, this] {
        if (namesAnAccount(playerId)) showChallengeNotification(playerId, message, pictureUrl, tableId, true, onAnswer);
    });
    if (isChallengeCurrentlyOnDisplay(tableId)) return;
    challenges_.add(NOTIFICATION_TYPE_STANDARD, [&](View& view, View::Place place) {
        view.showChallengeNotification(playerId, message, tableId, place, onAnswer);
    });
}

void NotificationManager::showTournamentNotification(const std::string& message, const std::string& popupMessage,
                                                     const std::string& entryKey, bool persist, Answer onAnswer) {
    if (persist) {
        tournaments_.remember(
            entryKey, [=, this] { showTournamentNotification(message, popupMessage, entryKey, true, onAnswer); });
        if (isTournamentNotificationCurrentlyOnDisplay(entryKey)) return;
    }
    tournaments_.add(NOTIFICATION_TYPE_TOURNAMENT, [&](View& view, View::Place place) {
        view.showTournamentNotification(message, entryKey, place, onAnswer);
    });
}

void NotificationManager::showPersistingNotifications() {
    for (const NotificationStack* stack : {&challenges_, &texts_, &messages_, &tournaments_}) stack->showRemembered();
}

void NotificationManager::updatePlayerAvatars(const std::string& pictureUrl, const std::string& playerId) {
    for (const auto& view : challenges_.views()) {
        if (view->getPlayerID() == playerId) view->updatePlayerPicture(pictureUrl);
    }
}

void NotificationManager::removeTournamentNotification(const std::string& entryKey) {
    tournaments_.remove(entryKey);
    tournaments_.forget(entryKey);
}

void NotificationManager::removeAllNotifications() {
    challenges_.removeAll();
    for (NotificationStack* stack : {&texts_, &messages_, &tournaments_}) {
        stack->removeAll();
        stack->forgetAll();
    }
}
