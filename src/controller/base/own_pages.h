#pragma once

#include <string>

#include "controller/base/game_config.h"

// Returns whether a web page belongs to the game, so that it may learn who the player is. The host of such a page is
// named by the installation or by the server's configuration, and the page uses https or comes from this machine. Links
// and invitations can also open other pages.
bool isOwnPage(const std::string& address, const ConfigValues& config);
