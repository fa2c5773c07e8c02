#pragma once

#include <string>
#include <string_view>

// What several screens tell the sponsor and the analytics.

// For words from outside in a page title. "@" and "/" stay, as the sponsor expects them in a player's address.
std::string asQueryValue(std::string_view text);
// Tells the sponsor that the player has seen this page. Empty without a sponsor, or before the player is known.
std::string impressionAddress(std::string_view pageTitle);
// Asks for that address, if there is one; the same impression goes out once in an hour.
void reportImpression(std::string_view pageTitle);
// The page title of the lobby's sponsored button.
std::string lobbyPageTitle();

// "Round_Complete", with the number of games since it was last reported, if there were any.
void reportRoundComplete();
