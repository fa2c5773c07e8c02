/*
 * Reads the settings of a run from the environment anew at each call, and keeps the latest actions
 * in one queue for the whole process, which logAction fills and recentActions lists from the
 * oldest to the newest.
 */
#include "app/stress_run.h"

#include <cstdlib>
#include <deque>
#include <iostream>
#include <sstream>

namespace stress_run {
namespace {

constexpr std::size_t kMaxLoggedActions = 30;

std::deque<std::string> loggedActions;

std::uint64_t readNumber(const char* variable, std::uint64_t defaultNumber) {
    // An unset and an empty variable both give the default. Other text must begin with a number,
    // or std::stoull throws.
    const char* text = std::getenv(variable);
    return text && *text ? std::stoull(text) : defaultNumber;
}

}  // namespace

std::uint64_t seed() { return readNumber("QUIZ_SEED", 1); }

bool isSelectedAction(std::string_view name) {
    const char* selection = std::getenv("QUIZ_ACTION");
    // A string cannot be built from null. Without a selection the stream is empty, the loop does
    // not run, and no name is selected.
    std::istringstream texts(selection ? selection : "");
    for (std::string text; std::getline(texts, text, ',');) {
        if (name.find(text) != name.npos) return true;
    }
    return false;
}

int length(int defaultLength) { return static_cast<int>(readNumber("QUIZ_LENGTH", defaultLength)); }

void logAction(std::string action) {
    if (readNumber("QUIZ_LOG_ACTIONS", 0)) std::cerr << "* " + action + "\n";
    if (loggedActions.size() == kMaxLoggedActions) loggedActions.pop_front();
    loggedActions.push_back(std::move(action));
}

std::string recentActions() {
    std::string text = "\nthe last actions:";
    for (const std::string& action : loggedActions) text += "\n    " + action;
    return text;
}

void report(std::string_view text) { std::cout << "[ PROGRESS ] " << text << std::endl; }

}  // namespace stress_run
