#pragma once

#include <string>

namespace lobby {

// Opens a web page that the server's configuration names, or, when it names none, shows the excuse for a moment.
void openConfiguredPage(const std::string& address, const char* excuse);

}  // namespace lobby
