#pragma once

#include <string>
#include <string_view>

#include "practice/house/house.h"
#include "practice/web/web_server.h"

// The web pages that the client opens in its web view, which is 400 pixels wide. The page template, the fixed texts and
// the script that communicates with the client are in practice/content.
namespace practice {

class Hall;

WebAnswer page(House& house, Hall& hall, const WebRequest& request);

std::string pageFor(const House& house, std::string_view path, const Account& person);

}  // namespace practice
