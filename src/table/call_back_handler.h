#pragma once

#include <string>

struct AchievementsInfoStruct;
struct YarvelAnimations;

// The running scene, as the controller drives it. A scene registers when it enters the stage. Main thread only.
class CallBackHandler {
public:
    virtual void updateUIOnNetworkEvent(const YarvelAnimations& event) = 0;
    virtual void updateAvatarForID(const std::string& playerId) = 0;
    virtual void activatePlayer(const std::string& playerId) = 0;  // a watcher plays now
    virtual void reSyncGame() = 0;                                 // the model is a new one
    virtual void showAchievementUnlocked(const AchievementsInfoStruct& achievement) = 0;
    virtual void showMainPlayerHolder() = 0;
    virtual void settingsStatusChangedFor(const std::string& setting) = 0;
    virtual void showWebView(const std::string& url) = 0;

protected:
    ~CallBackHandler() = default;
};
