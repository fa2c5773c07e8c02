#pragma once

#include <string>

#include "controller/base/game_config.h"

// Returns whether a web page belongs to the game. Only such a page may learn who the player is, because links and
// invitations can also open other pages, and the server's configuration names pages of help desks and sponsors. The
// page must use https or come from this machine. Its host must be that of the home page or of a tournament page in the
// deployment settings or the server's configuration. These may also be http URLs, because their hosts usually redirect
// to https.
bool isGamePage(const std::string& url, const ConfigValues& config);
