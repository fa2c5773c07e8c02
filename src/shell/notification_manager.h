#pragma once

#include <string>

#include "shell/notification_stack.h"

// Manages the notification banners, in separate stacks for texts, messages, challenges and tournaments. The stack for
// texts shows at most three banners. The object exists until the process ends. Main thread only.
class NotificationManager final : public BannerBoard {
public:
    static NotificationManager* getInstance();
    // Removes all banners, so that the next test in this process starts without any.
    static void destruct();

    // Replaces the banner with the same key. If there are already three texts, a new text replaces the first one.
    void show(const Banner& banner) override;
    void remove(Banner::Kind kind, const std::string& key) override { stackOf(kind).remove(key); }
    void showPersistingNotifications() override;
    void updatePlayerAvatars(const std::string& pictureUrl, const std::string& playerId) override;
    // Does not remove challenges that wait for the next scene.
    void removeAllNotifications() override;

private:
    NotificationStack& stackOf(Banner::Kind kind);

    NotificationStack textNotifications_{3};
    NotificationStack messageNotifications_;  // only for Banner::Kind::Message, which is unused so far
    NotificationStack challengeNotifications_;
    // No more than ten banners fit on the screen. An eleventh banner replaces the first one, because tournaments start
    // too soon to let a banner wait.
    NotificationStack tournamentNotifications_{10};
};
