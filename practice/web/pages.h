#pragma once

#include <string>
#include <string_view>

#include "practice/house/house.h"
#include "practice/web/web_server.h"

// The pages that the game opens in its web view, 400 pixels wide. The frame, the fixed texts and the script that talks
// with the game are in practice/content.
namespace practice {

class Hall;

WebAnswer page(House& house, Hall& hall, const WebRequest& request);

std::string pageFor(const House& house, std::string_view path, const Account& person);  // its address

}  // namespace practice
