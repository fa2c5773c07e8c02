#pragma once

#include <functional>
#include <string>

class BannerBoard;

namespace roles {

class CurrentScreen;

// The banners at the top of the screen. Long words are shortened here, for showing and for removing alike.
class Banners {
public:
    using BannerAnswer = std::function<void(bool accepted)>;

    explicit Banners(CurrentScreen& screen) : screen_(screen) {}

    // With 0 seconds or less it stays until it is removed. Who comes and goes is not told during a game.
    void showNotificationMessage(const std::string& text, int seconds, bool persist) const;
    void showNotificationMessageFeedback(const std::string& sender, const std::string& message,
                                         const std::string& pictureUrl, const std::string& tableId, bool persist,
                                         BannerAnswer onAnswer) const;
    void showTournamentNotificationMessageWithFeedback(const std::string& message, const std::string& popupMessage,
                                                       const std::string& entryKey, bool persist,
                                                       BannerAnswer onAnswer) const;
    void showPersistingNotifications() const;

    void removeNotificationWithMessage(const std::string& text) const;
    void removeChallengeNotificationWithMessage(const std::string& tableId) const;
    void removeTournamentNotification(const std::string& entryKey) const;
    void removeAllNotifications() const;

    // In the banners of this player's challenges, if there are any.
    void updateChallengerPicture(const std::string& playerId, const std::string& pictureUrl) const;

private:
    BannerBoard* board() const;

    CurrentScreen& screen_;

public:  // Spare: nothing calls these.
    void removeNotificationWithMessageWithCallBack(const std::string& text) const;
};

}  // namespace roles
