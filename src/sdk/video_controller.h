#pragma once

#include <string>

// Functions of the game controller that are needed for rewarded videos. Main thread only.
class RewardedVideoController {
public:
    virtual void enableRewardedVideoButton() = 0;
    virtual void loadRewardVideo() = 0;
    // Returns the player's JID, or "" if it is not known.
    virtual std::string ownPlayerId() const = 0;
    virtual void getRewardForVideo(const std::string& playerId, const std::string& amount,
                                   const std::string& version) = 0;

protected:
    ~RewardedVideoController() = default;
};

// Functions of the game controller that are needed for the videos of questions. Main thread only.
class QuestionVideoController {
public:
    virtual void OnVideoLoaded(const std::string& url) = 0;
    virtual void OnVideoEnded(const std::string& message) = 0;
    virtual void OnVideoError(const std::string& message) = 0;

protected:
    ~QuestionVideoController() = default;
};
