#pragma once

#include <string>

#include "controller/screens/banner_board.h"
#include "shell/notification_stack.h"

// All banners, in a stack for each kind: texts, messages with a button, challenges and tournaments. What is on the
// screen is not shown a second time. Lives as long as the process; main thread only.
class NotificationManager final : public BannerBoard {
public:
    static NotificationManager* getInstance();
    // Forgets everything, for the next test in the same process.
    static void destruct();

    // At most three: a fourth text takes the place of the oldest.
    void showIncomingMessageView(const std::string& text, int seconds, bool persist) override;
    // One that does not persist is not shown.
    void showChallengeNotification(const std::string& playerId, const std::string& message,
                                   const std::string& pictureUrl, const std::string& tableId, bool persist,
                                   Answer onAnswer) override;
    void showTournamentNotification(const std::string& message, const std::string& popupMessage,
                                    const std::string& entryKey, bool persist, Answer onAnswer) override;
    void showPersistingNotifications() override;
    void updatePlayerAvatars(const std::string& pictureUrl, const std::string& playerId) override;

    void removeNotificationMessageFor(const std::string& text) override { textViews_.remove(text); }
    void removeNotificationMessageWithCallBack(const std::string& message) override { messageViews_.remove(message); }
    void removeNotificationChallengeFor(const std::string& tableId) override { challengeViews_.remove(tableId); }
    void removeTournamentNotification(const std::string& entryKey) override;
    // Challenges that wait for the next scene are kept.
    void removeAllNotifications() override;

    bool iscurrentlyOnDisplay(const std::string& text) const { return textViews_.find(text); }
    bool isChallengeCurrentlyOnDisplay(const std::string& tableId) const { return challengeViews_.find(tableId); }
    bool isTournamentNotificationCurrentlyOnDisplay(const std::string& key) const { return tournamentViews_.find(key); }
    bool pendingChallengeNotifications() const override { return !challengeViews_.views().empty(); }

private:
    // "Ada is offline" takes the place of "Ada is online", and the other way round. True when it needs a banner.
    bool filterForOnlineOfflineRepeatedMessages(const std::string& text, int seconds);
    void replaceText(IncomingNotificationView& banner, const std::string& text, int seconds);

    NotificationStack textViews_;
    NotificationStack messageViews_;
    NotificationStack challengeViews_;
    NotificationStack tournamentViews_;

public:  // Spare: nothing calls these.
    void showNotificationMessageWithCallBack(const std::string& message, int seconds, bool persist,
                                             const std::string& imageUrl, Answer onAnswer);
    bool isNotificationsMessageWithCallbackOnDisplay(const std::string& message) const {
        return messageViews_.find(message);
    }
    // How far down each stack reaches.
    float getTargetHeight() const { return textViews_.getTargetHeight(); }
    float getTargetHeightForMessagesWithCallBack() const { return messageViews_.getTargetHeight(); }
    float getTargetHeightForChallenge() const { return challengeViews_.getTargetHeight(); }
    float getTargetHeightForTournamentNotification() const { return tournamentViews_.getTargetHeight(); }
};
