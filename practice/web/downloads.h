#pragma once

#include <optional>
#include <string>

#include "practice/house/house.h"
#include "practice/house/xml.h"
#include "practice/web/web_server.h"

// The files that a client downloads: pictures, sounds, facts, legends, and the picture archive of a tournament.
namespace practice {

std::optional<WebAnswer> download(House& house, const WebRequest& request);

std::string facts();
std::string legends(const House& house);
Xml describeTournamentMedia(Xml element, const House& house, const std::string& tournament_id);

}  // namespace practice
