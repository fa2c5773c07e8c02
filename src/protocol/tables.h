#pragma once

#include <string>

// A player has left a table; if that was its owner, there is a new one.
struct SeatUpdate {
    std::string leave;   // who has left
    std::string sender;  // the table, as a full JID
    std::string tableOwner;
};
