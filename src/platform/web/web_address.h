#pragma once

#include <string>
#include <string_view>

#include "engine/device/links.h"

// Addresses come from links, pushes, invitations and pages: only those of the web are opened.
namespace quobi {

using engine::isWebAddress;

// In the device's browser, or a page of its store. Anything else gives false and a log line. Main thread only.
bool openOutside(std::string_view address);

// In lower case, without the port. Empty unless the address is one of https, or of this machine: nobody can listen on
// the way there, but each port may be somebody else's, so it belongs to the host.
std::string secureHostOf(std::string_view address);

// What a page loads when the game is to close it; "" when the installation names none.
std::string finishAddress();

}  // namespace quobi
