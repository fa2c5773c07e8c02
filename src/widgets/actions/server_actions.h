#pragma once

#include <string_view>

// The server assigns actions to buttons and alerts by name, such as "coinstore", "playpublic" or "invite".
//
//     runServerAction(button.callTo,
//                     {.screenName = "home screen", .leaderboardLoginScreenName = "leaderboard layer"});

// Texts that tell the analytics from which screen a store or the login dialog was opened.
struct ActionSource {
    const char* screenName;
    const char* leaderboardLoginScreenName = screenName;
};

// Runs the action with this name. Does nothing if the name is unknown.
void runServerAction(std::string_view actionName, const ActionSource& source);
