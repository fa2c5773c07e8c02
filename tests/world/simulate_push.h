#pragma once

#include <memory>
#include <utility>

#include "session/jabber.h"

// Handles a record as if the server had pushed it: simulatePush(YarvelQuestion{...}). The game handles it at once, even
// without a connection. It must have been launched. To send a push over the connection, call gameServer().push(...).
template <class Record>
void simulatePush(Record push) {
    CJabber::getInstance()->push_handlers().HandlerFor<Record>()(std::make_unique<Record>(std::move(push)));
}
