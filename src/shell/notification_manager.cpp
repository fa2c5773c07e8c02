#include "shell/notification_manager.h"

NotificationManager* NotificationManager::getInstance() {
    static auto* const instance = new NotificationManager;
    return instance;
}

void NotificationManager::destruct() {
    getInstance()->removeAllNotifications();
    getInstance()->challengeStack_.removeAllBanners();
}

NotificationStack& NotificationManager::stackOf(Banner::Kind kind) {
    switch (kind) {
        case Banner::Kind::Text:
        case Banner::Kind::Presence:
            break;
        case Banner::Kind::Message:
            return messageStack_;
        case Banner::Kind::Challenge:
            return challengeStack_;
        case Banner::Kind::Tournament:
            return tournamentStack_;
    }
    return textStack_;
}

void NotificationManager::show(const Banner& banner) {
    stackOf(banner.kind).show(banner, banner.kind == Banner::Kind::Message ? textStack_.getTargetHeight() : 0);
}

void NotificationManager::showPersistingNotifications() {
    for (NotificationStack* stack : {&challengeStack_, &textStack_, &tournamentStack_}) stack->showWaitingBanners(0);
    messageStack_.showWaitingBanners(textStack_.getTargetHeight());
}

void NotificationManager::updatePlayerAvatars(const std::string& pictureUrl, const std::string& playerId) {
    challengeStack_.updatePlayerPicture(pictureUrl, playerId);
}

void NotificationManager::removeAllNotifications() {
    if (challengeStack_.hasVisibleBanner()) challengeStack_.removeAllBanners();
    for (NotificationStack* stack : {&textStack_, &messageStack_, &tournamentStack_}) stack->removeAllBanners();
}
