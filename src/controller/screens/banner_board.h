#pragma once

#include <functional>
#include <string>

// A few words at the top of the screen. Of a kind there is one for each key at a time.
struct Banner {
    enum class Kind {
        Text,
        Presence,    // a text that tells who comes and goes
        Challenge,   // to a table, with the picture of whoever invites; accepted or declined
        Tournament,  // accepted or declined
        Message,     // with a picture and, for an answer, an "INVITE" button
    };

    Kind kind = Kind::Text;
    std::string text;
    std::string key;       // the challenge's table, the tournament's entry key, else its whole text
    int seconds = 0;       // 0 or less: it stays until it is removed
    bool persist = false;  // it comes back in the next scene
    std::function<void(bool accepted)> answer;
    std::string playerId;    // of a challenge
    std::string pictureUrl;  // of a message
};

// Whoever shows the banners. It is no node, and outlives the scenes. Main thread only.
class BannerBoard {
public:
    virtual void show(const Banner& banner) = 0;
    virtual void remove(Banner::Kind kind, const std::string& key) = 0;
    virtual void showPersistingNotifications() = 0;
    virtual void removeAllNotifications() = 0;
    // In that player's challenges.
    virtual void updatePlayerAvatars(const std::string& pictureUrl, const std::string& playerId) = 0;

protected:
    ~BannerBoard() = default;
};
