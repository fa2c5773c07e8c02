#pragma once

#include <string>

#include "shell/notification_stack.h"

// All banners, in a stack for each kind; the texts share one, of three at most. Lives as long as the process; main
// thread only.
class NotificationManager final : public BannerBoard {
public:
    static NotificationManager* getInstance();
    // Forgets everything, for the next test in the same process.
    static void destruct();

    // It takes the place of one with the same key, and a fourth text that of the oldest.
    void show(const Banner& banner) override;
    void remove(Banner::Kind kind, const std::string& key) override { stackOf(kind).remove(key); }
    void showPersistingNotifications() override;
    void updatePlayerAvatars(const std::string& pictureUrl, const std::string& playerId) override;
    // Challenges that wait for the next scene are kept.
    void removeAllNotifications() override;

private:
    NotificationStack& stackOf(Banner::Kind kind);

    NotificationStack textViews_{3};
    NotificationStack messageViews_;
    NotificationStack challengeViews_;
    NotificationStack tournamentViews_{10};  // more do not fit, and they are over too soon to wait for room
};
