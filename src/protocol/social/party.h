#pragma once

#include <string>

// A party's settings and its start. Plain records: read on the XMPP thread, then owned by whoever gets them on the main
// thread.

// What the owner of a party has set for it.
struct PartyConfigStruct {
    std::string sender;  // the table's id
    std::string partyName;
    std::string nearBy;  // "true" when players nearby are told of it
    std::string error;
};

// The owner of a party has put off its start.
struct ExtendPartyStartTimeStruct {
    std::string error;
    std::string extendTime;   // by so many seconds
    std::string timeToStart;  // seconds from now
    std::string sender;       // the table's id
};

struct StartPartyStruct {
    std::string error;
};
