/*
 * Sorts banners by kind into four stacks, so that each stack applies its own limit and order.
 * show() and remove() pick the stack through stackOf(). Messages are the only banners whose
 * position depends on another stack: they start below the visible texts.
 */
#include "shell/notification_manager.h"

NotificationManager* NotificationManager::getInstance() {
    static auto* const instance = new NotificationManager;
    return instance;
}

void NotificationManager::destruct() {
    getInstance()->removeAllNotifications();
    // Also drops the challenges that removeAllNotifications() leaves waiting.
    getInstance()->challengeNotifications_.removeAllBanners();
}

NotificationStack& NotificationManager::stackOf(Banner::Kind kind) {
    switch (kind) {
        case Banner::Kind::Text:
        case Banner::Kind::Presence:
            break;
        case Banner::Kind::Message:
            return messageNotifications_;
        case Banner::Kind::Challenge:
            return challengeNotifications_;
        case Banner::Kind::Tournament:
            return tournamentNotifications_;
    }
    return textNotifications_;
}

void NotificationManager::show(const Banner& banner) {
    stackOf(banner.kind).show(banner, banner.kind == Banner::Kind::Message ? textNotifications_.getTargetHeight() : 0);
}

void NotificationManager::showPersistingNotifications() {
    for (NotificationStack* stack : {&challengeNotifications_, &textNotifications_, &tournamentNotifications_})
        stack->showWaitingBanners(0);
    // Must come after the texts are shown, because getTargetHeight() counts visible banners only
    // and would otherwise be too small.
    messageNotifications_.showWaitingBanners(textNotifications_.getTargetHeight());
}

void NotificationManager::updatePlayerAvatars(const std::string& pictureUrl, const std::string& playerId) {
    challengeNotifications_.updatePlayerPicture(pictureUrl, playerId);
}

void NotificationManager::removeAllNotifications() {
    // Visible banners come first in a stack, so if the first challenge waits, all of them do.
    if (challengeNotifications_.hasVisibleBanner()) challengeNotifications_.removeAllBanners();
    for (NotificationStack* stack : {&textNotifications_, &messageNotifications_, &tournamentNotifications_})
        stack->removeAllBanners();
}
