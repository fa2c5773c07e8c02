#pragma once

#include <memory>
#include <utility>

#include "session/jabber.h"

// As if the server had pushed that record, but at once and also without a line: tell(YarvelQuestion{...}). The game has
// been launched. What the server says over the line is house().push(...).
template <class Record>
void tell(Record push) {
    CJabber::getInstance()->pushes().handlerOf<Record>()(std::make_unique<Record>(std::move(push)));
}
