#pragma once

#include <string>
#include <string_view>

#include "engine/device/links.h"

// Functions for URLs, for example from links, pushes, invitations and web pages.
namespace quobi {

using engine::isWebUrl;

// Opens a web page in the device's browser, or a page of the app store. Returns false and logs an error for all other
// URLs. Main thread only.
bool openExternally(std::string_view url);

// Returns the host of an https URL in lower case, without the port. For an http URL of 127.0.0.1 with a port, returns
// the host with its port, because each port may belong to another program. Returns "" for all other URLs, because their
// connection is not secure.
std::string hostOfSecureUrl(std::string_view url);

// Returns true if a host that redirects its http pages to https could redirect `httpUrl` to `url`. Both URLs must have
// the same host and the default port. Their paths may differ.
bool isHttpsVersionOf(std::string_view url, std::string_view httpUrl);

// Returns the URL that a web page loads when it wants to be closed. Returns "" if no such URL is configured.
std::string urlThatClosesPage();

}  // namespace quobi
