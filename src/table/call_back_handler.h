#pragma once

#include <string>

struct AchievementsInfoStruct;
struct YarvelAnimations;

// The functions that the controller can call on both the lobby and the play scene. The running scene registers itself.
// Main thread only.
class CallBackHandler {
public:
    virtual void updateUIOnNetworkEvent(const YarvelAnimations& event) = 0;
    virtual void updateAvatarForID(const std::string& playerId) = 0;
    virtual void activatePlayer(const std::string& playerId) = 0;  // called when a player joins the running game
    virtual void reSyncGame() = 0;                                 // shows the table's state, and may send a request
    virtual void showAchievementUnlocked(const AchievementsInfoStruct& achievement) = 0;
    virtual void showMainPlayerHolder() = 0;
    virtual void settingsStatusChangedFor(const std::string& setting) = 0;
    virtual void showWebView(const std::string& url) = 0;

protected:
    ~CallBackHandler() = default;
};
