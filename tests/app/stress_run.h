#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Settings and log of the tests that try to break the game with long random runs. The runs are short by default.
// Environment variables change that:
//
//     QUIZ_SEED=7 QUIZ_LENGTH=1000000 build/asan/app_device_tests --gtest_filter='Monkey.*'
//
// QUIZ_LENGTH is the number of steps of Monkey, of games of LostConnection and Endurance, of stories of Stories, or of
// kills of KilledProgram.
//
// QUIZ_SEED selects a run that can be repeated. All random numbers of the test, the server and the game come from this
// seed, and the threads run in lockstep. Only the kills depend on real time, so they do not always hit the same
// instruction.
//
// QUIZ_LOG_ACTIONS=1 prints each action before it is performed. So the last actions before a crash are known.
namespace stress_run {

std::uint64_t seed();
int length(int defaultLength);
// Returns whether the name contains one of the texts in the environment variable QUIZ_ACTION, which are separated by
// commas. If a story can choose such an action, it chooses no other one. This also applies to the differences between
// servers. For example, QUIZ_ACTION="accept an invitation,sends question lists" tests invitations with such a server.
bool isSelectedAction(std::string_view name);

void logAction(std::string action);
// Returns the last actions, for the message of a failure.
std::string recentActions();
// Prints a line about the progress of a long run.
void report(std::string_view text);

}  // namespace stress_run
