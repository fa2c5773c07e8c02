#pragma once

#include <string>

#include "controller/screens/banner_board.h"

namespace roles {

class CurrentScreen;

// Shows and removes the banners at the top of the screen. Shortens long words, except in errors.
class Banners {
public:
    explicit Banners(CurrentScreen& screen) : screen_(screen) {}

    // Uses the text as the key if the banner has no key. Ignores presence banners in the play scene.
    void show(Banner banner) const;
    void showError(const std::string& text, int displaySeconds) const;  // shows the whole text
    void remove(Banner::Kind kind, const std::string& key) const;

    // Shows a text. With 0 seconds or less, the text stays until it is removed.
    void showNotificationMessage(const std::string& text, int seconds, bool persist) const {
        show({.text = text, .seconds = seconds, .persist = persist});
    }
    void removeNotificationWithMessage(const std::string& text) const { remove(Banner::Kind::Text, text); }

    void showPersistingNotifications() const;
    void removeAllNotifications() const;
    // Updates the player's picture in the banners of the challenges that they have sent.
    void updateChallengerPicture(const std::string& playerId, const std::string& pictureUrl) const;

private:
    void showOnBannerBoard(const Banner& banner) const;

    CurrentScreen& screen_;
};

}  // namespace roles
