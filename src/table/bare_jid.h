#pragma once

#include <string>

// Returns whether both JIDs name the same player or table. The resource is ignored, because only some messages contain
// it. An empty JID never matches.
bool isSameBareJid(const std::string& first, const std::string& second);

// Returns a key for maps and sets of players or tables. All JIDs of the same player or table have the same key. The key
// of an empty JID is empty.
std::string bareJidKey(const std::string& jidText);
