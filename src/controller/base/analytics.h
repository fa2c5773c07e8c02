#pragma once

#include <cstdint>
#include <map>
#include <string>

enum class QbCallState;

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

public:  // Spare: nothing calls these.
    static void sendEventsToSingularOrAppsFlyer(const std::string& name, const Parameters& parameters);
    static std::string getRangeForEnergy(int energy);
    static std::string getRangeForChips(std::int64_t chips);
    static std::string getRangeForBidding(std::int64_t bid);
    static std::string getRangeForPlayersSelectedForFreeEnergy(int players);
    static std::string getRangeForNoOfPlayers(int players);
    static std::string getRangeForHTHPlayers(int players);
    static std::string getRangeForQuestionsPerSession(int questions);
    static std::string getRangeForQuestions(int questions);
    static void onCallStateChange(QbCallState state);
};

}  // namespace roles
