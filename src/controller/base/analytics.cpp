/*
 * Turns counts into report labels with findRangeLabel, and pauses or resumes the sound.
 */
#include "controller/base/analytics.h"

#include "controller/base/count_ranges.h"
#include "engine/sound/audio.h"

namespace roles {

// clang-format off
std::string Analytics::getrRangeForGamesPerSession(int games) {
    // The upper bounds must ascend, because the first one that is not below the count wins: 5
    // games pass 1 and 3 and stop at 6, which gives "4-6 ".
    return findRangeLabel(games, 1, {{1, "1"}, {3, "2-3 "}, {6, "4-6 "}, {10, "7-10 "}, {20, "10-20 "}, {40, "21-41 "},
                              {60, "41-60 "}, {80, "61-80 "}, {100, "81-100 "}}, "More Than 100 ");
}

std::string Analytics::getRangeForPlayersInvited(int players) {
    return findRangeLabel(players, 1, {{1, "1"}, {3, "2-3"}, {5, "4-5"}, {10, "6-10"}}, " more than 10");
}

std::string Analytics::getRangeInvitedPlayers(int players) {
    return findRangeLabel(players, 1, {{3, "1-3"}, {6, "4-6"}, {10, "7-10"}, {15, "11-15"}, {20, "16-20"}, {30, "21-30"},
                                {50, "31-50"}}, "50+ ");
}
// clang-format on

void Analytics::pauseAllSounds(bool pause) {
    if (pause) {
        engine::pauseMusic();
        // Effects are stopped, not paused, so the other branch resumes only the music.
        engine::stopAllEffects();
    } else {
        engine::resumeMusic();
    }
}

}  // namespace roles
