#pragma once

#include <map>
#include <string>

namespace roles {

// Receives analytics events from the screens, and converts counts into the ranges that the reports use. Also controls
// the sound.
class Analytics {
public:
    using Parameters = std::map<std::string, std::string>;

    // Ignores the event.
    static void logAnalyticsEvent(const std::string& /*name*/, const Parameters& = {}) {}

    // Return the labels that the reports expect, including their extra spaces and inconsistent ranges.
    static std::string getrRangeForGamesPerSession(int games);
    static std::string getRangeForPlayersInvited(int players);
    static std::string getRangeInvitedPlayers(int players);

    // If `pause` is true, pauses the music and stops all effects. Otherwise resumes the music.
    static void pauseAllSounds(bool pause);
};

}  // namespace roles
