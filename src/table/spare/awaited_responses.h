#pragma once

#include "table/network_events.h"
#include "table/spare/outgoing_network_event.h"

// Whether the news may pass while a request waits for its response. No request waits: what comes of one is told by the
// task that sent it, and not by the table's news.
bool responseReceived(IncomingNetworkEvent::Type news, OutgoingNetworkEvent::Type request);
