#pragma once

#include <string>
#include <string_view>

// Functions for the reports that several screens send to the sponsor and to the analytics.

// Encodes external text for use in the query of a URL. Does not encode "@" and "/", because the sponsor expects these
// characters unchanged in a player's JID.
std::string encodeQueryValue(std::string_view text);
// Returns the URL that reports to the sponsor that the player has seen a page. Returns an empty string if there is no
// sponsor, or if the player's data has not arrived yet.
std::string impressionUrl(std::string_view pageTitle);
// Reports to the sponsor that the player has seen a page. Does not repeat a successful report within an hour.
void reportImpression(std::string_view pageTitle);
// Returns the page title that is reported for the sponsor's button in the lobby.
std::string lobbyPageTitle();

// Reports the event "Round_Complete" with the number of games since the launch or the previous report, as a range. Does
// nothing if there were no games.
void reportRoundComplete();
