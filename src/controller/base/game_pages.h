#pragma once

#include <string>

#include "controller/base/game_config.h"

// Returns whether a web page belongs to the game. Only such a page may learn who the player is, because links and
// invitations can also open other pages. The page must use https or come from this machine. Its host must be that of
// certain pages in the deployment settings or in the server's configuration. These may also be http URLs, because their
// hosts usually redirect to https.
bool isGamePage(const std::string& url, const ConfigValues& config);
