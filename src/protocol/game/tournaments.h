#pragma once

#include <string>

// Records about tournaments and registrations for them. Those from the server are created on the XMPP thread and passed
// to the main thread.

// Confirms that the player has paid for a tournament and is registered.
struct PaidTournamentStruct {
    std::string reply;  // text that is shown to the player
    std::string tour_id;
    std::string redirection_url;
    std::string media_link;  // URL of the file that describes the tournament's content
    std::string ttl;         // lifetime of the content in seconds; unused so far
};

struct EventInfoStruct {
    std::string eventId;
    std::string eventUrl;
    std::string eventThumbnailUrl;
    std::string eventBackgroundUrl;
    std::string error;
};

// The player's registration for a tournament.
struct TournamentRegistrationInfoStruct {
    std::string tour_id;
    std::string error;
    std::string reply;       // text for the tournament's web page
    std::string media_link;  // URL of the file that describes the tournament's content
    std::string ttl;         // lifetime of the content in seconds; unused so far
    bool registration = true;
};
