#pragma once

#include <string_view>

// The server's buttons and alerts name what they do by a word: "coinstore", "playpublic", "invite" ...
//
//     runActionWord(button.callTo, {.screen = "home screen", .leaderboardLogin = "leaderboard layer"});

// Where the reports say that a store or a login was opened from.
struct ActionSource {
    const char* screen;
    const char* leaderboardLogin = screen;
};

// A word that it does not know does nothing.
void runActionWord(std::string_view word, const ActionSource& source);
