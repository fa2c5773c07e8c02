#pragma once

#include <string>

// Records about the settings and the start of a party. They are created on the XMPP thread and passed to the main
// thread.

// The settings of a party, which its owner can change.
struct PartyConfigStruct {
    std::string sender;  // the table's ID
    std::string partyName;
    std::string nearBy;  // "true" if the party is announced to players nearby
    std::string error;
};

// Reports that the owner of a party has postponed its start.
struct ExtendPartyStartTimeStruct {
    std::string error;
    std::string extendTime;   // additional time in seconds
    std::string timeToStart;  // remaining time in seconds
    std::string sender;       // the table's ID
};

struct StartPartyStruct {
    std::string error;
};
