#pragma once

#include <string_view>

#include "practice/house/house.h"
#include "practice/web/web_server.h"

// What the desktop's stand-ins report, having no screens of their own: an offer was taken, an invitation was copied.
// The server pays for the offer, as it would on the word of a real offer wall, and tells the player in a banner.
namespace practice {

inline constexpr std::string_view stand_ins_path = "/device";

WebAnswer hearStandIn(House& house, const WebRequest& request);

}  // namespace practice
