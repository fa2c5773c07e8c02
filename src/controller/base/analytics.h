#pragma once

#include <map>
#include <string>

namespace roles {

// What the screens tell analytics, with counts turned into ranges; and the pause of all sound.
class Analytics {
public:
    using Parameters = std::map<std::string, std::string>;

    static void logAnalyticsEvent(const std::string& /*name*/, const Parameters& = {}) {}  // these go nowhere

    // The reports know the labels as they are, with their blanks and odd bounds.
    static std::string getrRangeForGamesPerSession(int games);
    static std::string getRangeForPlayersInvited(int players);
    static std::string getRangeInvitedPlayers(int players);

    static void pauseAllSounds(bool pause);
};

}  // namespace roles
