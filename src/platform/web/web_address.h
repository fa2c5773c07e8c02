#pragma once

#include <string>
#include <string_view>

#include "engine/device/links.h"

// Addresses come from links, pushes, invitations and pages: only those of the web are opened.
namespace quobi {

using engine::isWebAddress;

// In the device's browser, or a page of its store. Anything else gives false and a log line. Main thread only.
bool openOutside(std::string_view address);

// The host of an https address, in lower case and without its port. For an address of this machine the port stays,
// since each may be somebody else's. All others give "": somebody could listen on the way there.
std::string secureHostOf(std::string_view address);

// What a page loads when the game is to close it; "" when the installation names none.
std::string finishAddress();

}  // namespace quobi
