#pragma once

#include <string_view>

#include "practice/state/server_state.h"
#include "practice/web/web_server.h"

// Handles the reports of the desktop's simulated SDKs: the player has used an offer of the offer wall, or has copied an
// invitation. These SDKs have no screens, so the server confirms each event with a banner. It also pays the reward for
// the offer.
namespace practice {

inline constexpr std::string_view simulated_sdks_path = "/device";

WebResponse handleSimulatedSdkEvent(ServerState& state, const WebRequest& request);

}  // namespace practice
