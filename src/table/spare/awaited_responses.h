#pragma once

#include "table/network_events.h"
#include "table/spare/outgoing_network_event.h"

// Returns whether `event` may be applied while `request` waits for its response. The game does not need this, because
// the task that sends a request also receives the response.
bool responseReceived(IncomingNetworkEvent::Type news, OutgoingNetworkEvent::Type request);
