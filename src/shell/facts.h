#pragma once

#include <string>
#include <string_view>
#include <vector>

// The fact that the splash tells while the player waits.

// One from the server's file if that has any, else a built-in one; at most 90 characters.
std::string pickFact();

// Its lines without the empty ones. Only a text without any line feed is split at carriage returns.
std::vector<std::string> factsOf(std::string_view file);

// One of those that have been shown least often, which is counted in the settings under its own text. Only plain ASCII
// is taken, and nothing that is the name of a setting. Empty when none is left.
std::string getLeastRecentlyUsedFact(const std::vector<std::string>& facts);
