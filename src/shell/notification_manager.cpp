#include "shell/notification_manager.h"

NotificationManager* NotificationManager::getInstance() {
    static auto* const instance = new NotificationManager;
    return instance;
}

void NotificationManager::destruct() {
    getInstance()->removeAllNotifications();
    getInstance()->challengeViews_.removeAll();
}

NotificationStack& NotificationManager::stackOf(Banner::Kind kind) {
    switch (kind) {
        case Banner::Kind::Text:
        case Banner::Kind::Presence:
            break;
        case Banner::Kind::Message:
            return messageViews_;
        case Banner::Kind::Challenge:
            return challengeViews_;
        case Banner::Kind::Tournament:
            return tournamentViews_;
    }
    return textViews_;
}

void NotificationManager::show(const Banner& banner) {
    stackOf(banner.kind).show(banner, banner.kind == Banner::Kind::Message ? textViews_.getTargetHeight() : 0);
}

void NotificationManager::showPersistingNotifications() {
    for (NotificationStack* stack : {&challengeViews_, &textViews_, &tournamentViews_}) stack->showWhatFits(0);
    messageViews_.showWhatFits(textViews_.getTargetHeight());
}

void NotificationManager::updatePlayerAvatars(const std::string& pictureUrl, const std::string& playerId) {
    challengeViews_.updatePlayerPicture(pictureUrl, playerId);
}

void NotificationManager::removeAllNotifications() {
    if (challengeViews_.isShown()) challengeViews_.removeAll();
    for (NotificationStack* stack : {&textViews_, &messageViews_, &tournamentViews_}) stack->removeAll();
}
