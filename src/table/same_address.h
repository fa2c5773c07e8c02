#pragma once

#include <string>

// Whether two JID texts name the same player or table. Messages give them now with a resource, now without.
// An empty text names nobody.
bool sameAddress(const std::string& one, const std::string& other);

// For look-ups among many: the same for all texts that name the same, and empty for nobody.
std::string addressKey(const std::string& address);
