#pragma once

#include <string>

// Registrations for tournaments. Plain records: read on the XMPP thread, then owned by whoever gets them on the main
// thread.

// The player has paid for a tournament and is registered.
struct PaidTournamentStruct {
    std::string reply;  // to be shown
    std::string tour_id;
    std::string redirection_url;
    std::string media_link;  // to its pictures
    std::string ttl;         // seconds for which they may be kept
};

struct EventInfoStruct {
    std::string eventId;
    std::string eventUrl;
    std::string eventThumb;
    std::string eventBackground;
    std::string error;
};

// The player takes part in a tournament.
struct TournamentRegistrationInfoStruct {
    std::string tour_id;
    std::string error;
    std::string reply;       // for the tournament's web page
    std::string media_link;  // to its pictures
    std::string ttl;         // seconds for which they may be kept
    bool registration = true;
};
