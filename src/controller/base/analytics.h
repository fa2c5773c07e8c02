#pragma once

#include <map>
#include <string>

namespace roles {

// Receives analytics events from the screens, and converts counts into the ranges that the reports use. Also pauses and
// resumes all sound.
class Analytics {
public:
    using Parameters = std::map<std::string, std::string>;

    // Does nothing, because no service receives the events.
    static void logAnalyticsEvent(const std::string& /*name*/, const Parameters& = {}) {}

    // Return the labels that the reports expect, including their extra spaces and inconsistent ranges.
    static std::string getrRangeForGamesPerSession(int games);
    static std::string getRangeForPlayersInvited(int players);
    static std::string getRangeInvitedPlayers(int players);

    static void pauseAllSounds(bool pause);
};

}  // namespace roles
