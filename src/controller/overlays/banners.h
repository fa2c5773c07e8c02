#pragma once

#include <string>

#include "controller/screens/banner_board.h"

namespace roles {

class CurrentScreen;

// The banners at the top of the screen. Long words are shortened for showing, since most of them are names.
class Banners {
public:
    explicit Banners(CurrentScreen& screen) : screen_(screen) {}

    // A text needs no key. During a game no banner tells that players come and go.
    void show(Banner banner) const;
    void showError(const std::string& text, int seconds) const;  // whole
    void remove(Banner::Kind kind, const std::string& key) const;

    // A text. With 0 seconds or less it stays until it is removed.
    void showNotificationMessage(const std::string& text, int seconds, bool persist) const {
        show({.text = text, .seconds = seconds, .persist = persist});
    }
    void removeNotificationWithMessage(const std::string& text) const { remove(Banner::Kind::Text, text); }

    void showPersistingNotifications() const;
    void removeAllNotifications() const;
    // In the banners of this player's challenges, if there are any.
    void updateChallengerPicture(const std::string& playerId, const std::string& pictureUrl) const;

private:
    void put(const Banner& banner) const;

    CurrentScreen& screen_;
};

}  // namespace roles
