#pragma once

#include <optional>
#include <string>

#include "practice/state/server_state.h"
#include "practice/state/xml.h"
#include "practice/web/web_server.h"

// The files that a client downloads: pictures, sounds, videos, facts, legends, and the picture archive of a tournament.
namespace practice {

std::optional<WebResponse> serveFile(ServerState& state, const WebRequest& request);

std::string factsText();
std::string legendsText(const ServerState& state);
Xml describeTournamentMedia(Xml element, const ServerState& state, const std::string& tournament_id);

}  // namespace practice
