/*
 * Turns counts into range labels for reports, forwards events to Singular, and adapts the sound to
 * phone calls. Each getRange function passes findRangeLabel a table of upper limits with their
 * labels, in ascending order, and a last label for counts above the table.
 */
#include "controller/spare/reports.h"

#include <limits>

#include "controller/base/count_ranges.h"
#include "platform/spare/call_tracker.h"
#include "sdk/singular_handler.h"

namespace roles {

// As the last limit of a table, it covers every remaining 64-bit count, so the empty label after
// the table is not needed for large amounts.
constexpr std::int64_t kNoUpperLimit = std::numeric_limits<std::int64_t>::max();

void sendEventsToSingularOrAppsFlyer(const std::string& name, const Analytics::Parameters& parameters) {
    quobi::SingularHandler::getInstance()->logEvent(name, parameters);
}

// clang-format off
std::string getRangeForEnergy(int energy) {
    // Limits belong to their own range: 19 gives "10-19", 20 gives "20-29", and 51 lies above the
    // table and gives "51+".
    return findRangeLabel(energy, 0, {{9, "0-9"}, {19, "10-19"}, {29, "20-29"}, {39, "30-39"}, {50, "40-50"}}, "51+");
}

std::string getRangeForChips(std::int64_t chips) {
    return findRangeLabel(chips, 0, {{1'000, "0-1000"}, {5'000, "1001-5000"}, {10'000, "5001-10000"}, {20'000, "10001-20000"},
                              {40'000, "20001-40000"}, {100'000, "40001-100000"}, {250'000, "100001-250000"},
                              {500'000, "250001-500000"}, {1'000'000, "500001-1000000"}, {5'000'000, "1000001-5000000"},
                              {10'000'000, "5000001-10000000"}, {kNoUpperLimit, "More Than 10000000"}}, "");
}

std::string getRangeForBidding(std::int64_t bid) {
    return findRangeLabel(bid, 0, {{500, "0-500"}, {1'000, "501-1000"}, {5'000, "1001-5000"}, {10'000, "5001-10000"},
                            {20'000, "10001-20000"}, {kNoUpperLimit, "More Than 20001"}}, "");
}

std::string getRangeForPlayersSelectedForFreeEnergy(int players) {
    // 0 and 1 have labels of their own, while 2 and 3 share "2-3".
    return findRangeLabel(players, 0, {{0, "0"}, {1, "1"}, {3, "2-3"}, {10, "4-10"}, {25, "11-25"}, {50, "26-50"},
                                {100, "51-100"}, {300, "101-300"}}, "300+");
}

std::string getRangeForNoOfPlayers(int players) {
    return findRangeLabel(players, 1, {{2, "2"}, {4, "3-4"}, {5, "5"}, {8, "6-8"}, {10, "9-10"}, {20, "10-20"}},
                   "More Than 20 ");
}

std::string getRangeForHTHPlayers(int players) { return findRangeLabel(players, 1, {{1, "1"}, {3, "2-3"}}, "4+"); }

std::string getRangeForQuestionsPerSession(int questions) {
    return findRangeLabel(questions, 1, {{3, "1-3"}, {7, "4-7 "}, {11, "8-11"}, {15, "12-15"}, {20, "15-20"}, {30, "21-30"},
                                  {45, "31-45"}, {60, "46-60"}}, "More Than 60 ");
}

std::string getRangeForQuestions(int questions) {
    return findRangeLabel(questions, 6, {{6, "6"}, {10, "7-10 "}, {11, "11-14"}, {14, "12-14"}}, "More Than 14 ");
}
// clang-format on

void onCallStateChange(QbCallState state) {
    // Dialing or Incoming has already paused the sound. Without this line, the call below would
    // get false and resume the sound during the conversation.
    if (state == QbCallState::Connected) return;
    Analytics::pauseAllSounds(state == QbCallState::Dialing || state == QbCallState::Incoming);
}

}  // namespace roles
