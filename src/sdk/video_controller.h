#pragma once

#include <string>

// What the game controller does for rewarded videos. Main thread only.
class RewardedVideoController {
public:
    virtual void enableRewardedVideoButton() = 0;
    virtual void loadRewardVideo() = 0;
    // The own player's JID, "" while nobody is logged in.
    virtual std::string ownPlayerId() const = 0;
    virtual void getRewardForVideo(const std::string& playerId, const std::string& amount,
                                   const std::string& version) = 0;

protected:
    ~RewardedVideoController() = default;
};

// And for the videos of questions.
class QuestionVideoController {
public:
    virtual void OnVideoLoaded(const std::string& url) = 0;
    virtual void OnVideoEnded(const std::string& message) = 0;
    virtual void OnVideoError(const std::string& message) = 0;

protected:
    ~QuestionVideoController() = default;
};
