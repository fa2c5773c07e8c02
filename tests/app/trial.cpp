/*
 * Supplies the long random tests with their settings from the environment and with a queue of the
 * latest deeds, which note fills and diary turns into text, the oldest first.
 */
#include "app/trial.h"

#include <cstdlib>
#include <deque>
#include <iostream>

namespace trial {
namespace {

constexpr std::size_t kDeedsRemembered = 30;

std::deque<std::string> lastDeeds;

std::uint64_t numberFrom(const char* variable, std::uint64_t usual) {
    const char* text = std::getenv(variable);
    return text && *text ? std::stoull(text) : usual;
}

}  // namespace

std::uint64_t seed() { return numberFrom("QUIZ_SEED", 1); }

std::string deed() {
    const char* name = std::getenv("QUIZ_DEED");
    return name ? name : "";
}

int length(int usual) { return static_cast<int>(numberFrom("QUIZ_LENGTH", usual)); }

void note(std::string deed) {
    if (numberFrom("QUIZ_DIARY", 0)) std::cerr << "* " + deed + "\n";
    // Making room first keeps the queue at no more than 30 entries: the 31st deed pushes out the
    // first.
    if (lastDeeds.size() == kDeedsRemembered) lastDeeds.pop_front();
    lastDeeds.push_back(std::move(deed));
}

std::string diary() {
    std::string text = "\nthe last deeds:";
    for (const std::string& deed : lastDeeds) text += "\n    " + deed;
    return text;
}

void report(std::string_view figures) { std::cout << "[  TRIAL   ] " << figures << std::endl; }

}  // namespace trial
