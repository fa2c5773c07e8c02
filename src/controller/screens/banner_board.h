#pragma once

#include <functional>
#include <string>

// A short notification at the top of the screen. A new banner replaces the one that has the same kind and key.
struct Banner {
    enum class Kind {
        Text,
        Presence,    // tells that a friend goes online or offline, or that a player joins or leaves the table
        Challenge,   // an invitation to a table, with the inviter's picture and buttons to accept and decline
        Tournament,  // an invitation to a tournament, with buttons to accept and decline
        // The following kind is unused so far, but kept for later features. It is a text with an optional picture, and
        // with an "INVITE" button if `onAnswered` is set.
        Message,
    };

    Kind kind = Kind::Text;
    std::string text;
    // Identifies the banner among those of its kind, for example the id of the challenge's table. If it is empty, the
    // text is the key.
    std::string key;
    // How long the banner is shown. With 0 or less, the banner stays until it is removed.
    int seconds = 0;
    bool persist = false;  // shows the banner again in the next scene
    std::function<void(bool accepted)> onAnswered;
    std::string playerId;    // the inviter; used only by Kind::Challenge
    std::string pictureUrl;  // used only by Kind::Message
};

// Shows the banners. The implementation is not a node and outlives the scenes. Main thread only.
class BannerBoard {
public:
    virtual void show(const Banner& banner) = 0;
    virtual void remove(Banner::Kind kind, const std::string& key) = 0;
    virtual void showPersistingNotifications() = 0;
    virtual void removeAllNotifications() = 0;
    // Updates the player's picture in the banners of the challenges that they have sent.
    virtual void updatePlayerAvatars(const std::string& pictureUrl, const std::string& playerId) = 0;

protected:
    ~BannerBoard() = default;
};
