#pragma once

#include <vector>

#include "practice/game_records.h"
#include "practice/state/server_state.h"
#include "practice/tables/table_registry.h"

// Triggers rare events on request, for tests and for the web page that the promotion button in the lobby opens.
namespace practice {

struct EventMenuItem {
    ServerEvent event;
    const char* caption;
};

const std::vector<EventMenuItem>& eventMenu();

// An action of the web page that prepares something for later. The person sees the result in the next game or in the
// inbox.
struct FutureEventMenuItem {
    const char* caption;
    const char* instructions;  // tells the person where to find the result
    void (*prepare)(ServerState& state, Account& person);
};

const std::vector<FutureEventMenuItem>& futureEventMenu();

void triggerServerEvent(ServerEvent event, ServerState& state, TableRegistry& tables, Account& person);

}  // namespace practice
