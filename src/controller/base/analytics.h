#pragma once

#include <map>
#include <string>

namespace roles {

// Converts counts into the ranges that the analytics reports use, and controls the sound.
class Analytics {
public:
    using Parameters = std::map<std::string, std::string>;

    // Does nothing, although several screens call it. To report an event, call quobi::AnalyticsHandler::logEvent().
    static void logAnalyticsEvent(const std::string& /*name*/, const Parameters& = {}) {}

    // Return the labels that the reports expect, including their extra spaces and inconsistent ranges.
    static std::string getrRangeForGamesPerSession(int games);
    static std::string getRangeForPlayersInvited(int players);
    static std::string getRangeInvitedPlayers(int players);

    // If `pause` is true, pauses the music and stops all effects. Otherwise resumes the music.
    static void pauseAllSounds(bool pause);
};

}  // namespace roles
