#pragma once

#include <string>

namespace lobby {

// If the game is connected, opens a web page from the server's configuration. If the page's URL is empty, shows
// `missingPageNotice` for a few seconds instead.
void openConfiguredPage(const std::string& url, const char* missingPageNotice);

}  // namespace lobby
