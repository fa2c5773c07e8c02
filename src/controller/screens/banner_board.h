#pragma once

#include <functional>
#include <string>

// Whoever shows the banners at the top of the screen. It is no node, and outlives the scenes. Main thread only.
class BannerBoard {
public:
    using Answer = std::function<void(bool accepted)>;

    // A persisting banner comes back in the next scene. With 0 seconds or less it stays until it is removed.
    virtual void showIncomingMessageView(const std::string& text, int seconds, bool persist) = 0;
    virtual void showChallengeNotification(const std::string& playerId, const std::string& message,
                                           const std::string& pictureUrl, const std::string& tableId, bool persist,
                                           Answer onAnswer) = 0;
    virtual void showTournamentNotification(const std::string& message, const std::string& popupMessage,
                                            const std::string& entryKey, bool persist, Answer onAnswer) = 0;
    virtual void showPersistingNotifications() = 0;

    virtual void removeNotificationMessageFor(const std::string& text) = 0;
    virtual void removeNotificationMessageWithCallBack(const std::string& message) = 0;
    virtual void removeNotificationChallengeFor(const std::string& tableId) = 0;
    virtual void removeTournamentNotification(const std::string& entryKey) = 0;
    virtual void removeAllNotifications() = 0;

    virtual bool pendingChallengeNotifications() const = 0;
    virtual void updatePlayerAvatars(const std::string& pictureUrl, const std::string& playerId) = 0;

protected:
    ~BannerBoard() = default;
};
