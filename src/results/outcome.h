#pragma once

#include <string>
#include <string_view>

// The result of a game for one player, and conversion functions. They create no nodes.

enum class Outcome { Win, RunnerUp, SecondRunnerUp, Draw, Yarvel, Left, Loss };

// Converts the server's text. An unknown text counts as Outcome::Loss.
Outcome parseOutcome(std::string_view resultType);
// Returns 1 to 3 for the first three places, and 0 for all other outcomes.
int podiumPlace(Outcome outcome);

// Converts milliseconds to minutes and seconds: "65400" becomes "01:05".
std::string formatDuration(std::string_view milliseconds);
