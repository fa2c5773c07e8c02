#pragma once

#include "table/network_events.h"
#include "table/spare/outgoing_network_event.h"

// Returns true if `event` is the response to `request`, or if `event` can be applied before the response arrives.
// Unused so far, because the task that sends a request also receives the response.
bool responseReceived(IncomingNetworkEvent::Type event, OutgoingNetworkEvent::Type request);
