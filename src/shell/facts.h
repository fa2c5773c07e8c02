#pragma once

#include <string>
#include <string_view>
#include <vector>

// Functions that choose the fact for the splash screen.

// Returns a fact from the server's file, or a built-in one if no fact in it is usable. The maximum is 90 characters.
std::string pickFact();

// Splits the text at its line feeds, or at its carriage returns if there are no line feeds. Leaves out empty parts.
std::vector<std::string> parseFacts(std::string_view text);

// Returns one of the facts that have been shown least often, and increases its counter. Each counter is a setting whose
// key is the text of the fact. So this function ignores a text that is reserved as the key of another setting. It also
// ignores texts that are not plain ASCII. Returns an empty text if no fact is left.
std::string getLeastRecentlyUsedFact(const std::vector<std::string>& facts);
