#pragma once

#include <string>

namespace lobby {

// Opens a web page from the server's configuration. If its URL is empty, shows `missingPageNotice` for a few seconds
// instead.
void openConfiguredPage(const std::string& url, const char* missingPageNotice);

}  // namespace lobby
