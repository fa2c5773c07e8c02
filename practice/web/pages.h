#pragma once

#include <string>
#include <string_view>

#include "practice/state/server_state.h"
#include "practice/web/web_server.h"

// The web pages that the client opens, most of them in its web view, which is at least 400 CSS pixels wide. The page
// template, the longer texts and the script that communicates with the client are in practice/content.
namespace practice {

class TableRegistry;

WebResponse servePage(ServerState& state, TableRegistry& tables, const WebRequest& request);

std::string pageUrl(const ServerState& state, std::string_view path, const Account& person);

}  // namespace practice
