#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// What the tests that try to break the game have in common. Each is short unless the environment says otherwise:
//
//     QUIZ_SEED=7 QUIZ_LENGTH=1000000 build/asan/app_device_tests --gtest_filter='Monkey.*'
//
// The length counts the steps of Monkey, the games of CutLine and the stories of Stories; in app_tests the games of
// Endurance and the kills of Kills. A seed repeats the run: all dice come from it, the test's, the server's and the
// game's, and the threads go in lockstep. Of a kill it repeats the moment by the clock. QUIZ_DIARY=1 tells of each deed
// before it is done, and so of the last ones before a crash.
namespace trial {

std::uint64_t seed();
int length(int usual);
// QUIZ_DEED="be invited": in every story only deeds with this in their name, where there is a choice of them.
std::string deed();

void note(std::string deed);
// The last deeds, for the message of a failure.
std::string diary();
// A line for whoever watches a long run.
void report(std::string_view figures);

}  // namespace trial
