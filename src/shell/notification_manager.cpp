#include "shell/notification_manager.h"

#include "table/same_address.h"

NotificationManager* NotificationManager::getInstance() {
    static auto* const instance = new NotificationManager;
    return instance;
}

void NotificationManager::destruct() {
    getInstance()->removeAllNotifications();
    getInstance()->challengeViews_.forgetAll();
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
    constexpr std::size_t kMostTexts = 3;
    NotificationStack& stack = stackOf(banner.kind);
    IncomingNotificationView* place = stack.find(banner.key);
    const bool isFull = &stack == &textViews_ && stack.views().size() == kMostTexts;
    if (!place && isFull) place = stack.views().front().get();
    if (place) {
        stack.replace(*place, banner);
    } else {
        stack.add(banner, banner.kind == Banner::Kind::Message ? textViews_.getTargetHeight() : 0);
    }
}

void NotificationManager::showPersistingNotifications() {
    for (const NotificationStack* stack : {&challengeViews_, &textViews_, &messageViews_, &tournamentViews_}) {
        for (const Banner& banner : std::vector(stack->remembered())) show(banner);
    }
}

void NotificationManager::updatePlayerAvatars(const std::string& pictureUrl, const std::string& playerId) {
    for (const auto& view : challengeViews_.views()) {
        if (sameAddress(view->banner().playerId, playerId)) view->updatePlayerPicture(pictureUrl);
    }
}

void NotificationManager::removeAllNotifications() {
    challengeViews_.removeAll();
    for (NotificationStack* stack : {&textViews_, &messageViews_, &tournamentViews_}) {
        stack->removeAll();
        stack->forgetAll();
    }
}
