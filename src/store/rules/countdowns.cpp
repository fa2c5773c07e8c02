/*
 * Builds the wording about waiting times purely from the arguments, without keeping state between
 * calls.
 */
#include "store/rules/countdowns.h"

#include "widgets/kit/texts.h"
#include "widgets/readouts/energy_bar.h"

using std::to_string;

std::string refillMessage(std::int64_t secondsLeft, const EnergyLevel& level) {
    // Fullness is tested before the time, so a full or unlimited level gives this text even while
    // seconds remain.
    if (level.isUnlimited || level.energy >= level.capacity) return "YOUR ENERGY IS FULL !!";
    return secondsLeft > 0 ? "" : "Your Energy Is Coming Soon";
}

std::string formatRefillTime(std::int64_t seconds) {
    const TimeSpan left = splitSeconds(seconds);
    // Smaller units stay even at zero, so 3600 seconds gives "1 H 0 M 0 S".
    if (left.days > 0 || left.hours > 0) {
        const std::string days = left.days > 0 ? to_string(left.days) + " D " : "";
        return days + to_string(left.hours) + " H " + to_string(left.minutes) + " M " + to_string(left.seconds) + " S";
    }
    if (left.minutes > 0) return to_string(left.minutes) + " Min " + to_string(left.seconds) + " Sec";
    return to_string(left.seconds) + " Seconds";
}

std::string dailyRewardReminder(int hour, int minute) {
    // At 22:15 this is 2 * 60 - 15 = 105 minutes, shown as 01:45.
    const int minutesLeft = (24 - hour) * 60 - minute;
    return "Return in " + padToTwoDigits(minutesLeft / 60) + ":" + padToTwoDigits(minutesLeft % 60) +
           " Hours to claim your Daily Reward!";
}
