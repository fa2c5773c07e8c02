#pragma once

#include <string_view>

// The server assigns actions to buttons and alerts by name, such as "coinstore", "playpublic" or "invite".
//
//     runServerAction(button.callTo,
//                     {.screenName = "home screen", .leaderboardLoginScreenName = "leaderboard layer"});

// Texts that tell the analytics from which screen a store or a dialog was opened.
struct ActionSource {
    const char* screenName;
    const char* leaderboardLoginScreenName = screenName;
};

// Runs the action with this name. Does nothing if the name is unknown. If the action needs the server and the player is
// offline, shows the retry dialog instead.
void runServerAction(std::string_view actionName, const ActionSource& source);
