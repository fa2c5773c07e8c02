#pragma once

#include <string>

// Parts of the game's configuration that other modules use unchanged. They have their own header, so that these modules
// need not include the whole configuration.

// A button for the lobby; unused so far.
struct ConfigurableButtons {
    std::string image;
    std::string text;
    std::string position;
    std::string call_to;
    std::string energyrequired;
    std::string promotion;
    std::string type;
};

struct RewardedVideoConfig {
    std::string channel;
    std::string unitid;
    std::string appid;
    std::string enable;
};

struct LoginDetailsStruct {
    std::string text = "Login And Get Free Coins";
    std::string google_reward_money;
    std::string facebook_reward_money;
};
