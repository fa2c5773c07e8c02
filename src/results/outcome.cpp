/*
 * Converts the server's result word to an outcome and its place, and a game's length to readable
 * text.
 */
#include "results/outcome.h"

#include <algorithm>
#include <cstdint>

#include "platform/text/read_number.h"
#include "widgets/kit/texts.h"

Outcome parseOutcome(std::string_view resultType) {
    if (resultType == "win") return Outcome::Win;
    if (resultType == "runner_up") return Outcome::RunnerUp;
    if (resultType == "second_runner_up") return Outcome::SecondRunnerUp;
    if (resultType == "draw") return Outcome::Draw;
    if (resultType == "yarvel") return Outcome::Yarvel;
    if (resultType == "left") return Outcome::Left;
    return Outcome::Loss;
}

int podiumPlace(Outcome outcome) {
    if (outcome == Outcome::Win) return 1;
    if (outcome == Outcome::RunnerUp) return 2;
    return outcome == Outcome::SecondRunnerUp ? 3 : 0;
}

std::string formatDuration(std::string_view milliseconds) {
    // Cuts off fractions of a second, so "59999" becomes "00:59". A negative length becomes
    // "00:00".
    const std::int64_t seconds = std::max<std::int64_t>(quobi::readInt64(milliseconds) / 1000, 0);
    // Minutes are not split into hours: 3600000 milliseconds become "60:00".
    return padToTwoDigits(seconds / 60) + ":" + padToTwoDigits(seconds % 60);
}
