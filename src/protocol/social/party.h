#pragma once

#include <cstdint>
#include <string>

#include "talk/clock.h"

// Records about the settings and the start of a party. Those from the server are created on the XMPP thread and passed
// to the main thread.

// The settings of a party, which its owner can change.
struct PartyConfigStruct {
    std::string sender;  // the table's ID
    std::string partyName;
    std::string nearBy;  // unused so far
    std::string error;
};

// Reports that the start of a party has been postponed.
struct ExtendPartyStartTimeStruct {
    std::string error;
    std::string extendTime;   // additional time; in seconds if it comes from a push
    std::string timeToStart;  // remaining time in seconds; "" if the server has not sent it
    std::string sender;       // the table's ID
    std::uint64_t arrivalTimeMs = talk_base::Time();
};

struct StartPartyStruct {
    std::string error;
};
