#include "store/rules/countdowns.h"

#include "widgets/kit/texts.h"
#include "widgets/readouts/energy_readout.h"

using std::to_string;

std::string refillMessage(std::int64_t secondsLeft, const EnergyReading& level) {
    if (level.unlimited || level.energy >= level.capacity) return "YOUR ENERGY IS FULL !!";
    return secondsLeft > 0 ? "" : "Your Energy Is Coming Soon";
}

std::string refillTimeText(std::int64_t seconds) {
    const TimeSpan left = splitSeconds(seconds);
    if (left.days > 0 || left.hours > 0) {
        const std::string days = left.days > 0 ? to_string(left.days) + " D " : "";
        return days + to_string(left.hours) + " H " + to_string(left.minutes) + " M " + to_string(left.seconds) + " S";
    }
    if (left.minutes > 0) return to_string(left.minutes) + " Min " + to_string(left.seconds) + " Sec";
    return to_string(left.seconds) + " Seconds";
}

std::string returnReminder(int hour, int minute) {
    const int minutesLeft = (24 - hour) * 60 - minute;
    return "Return in " + twoDigits(minutesLeft / 60) + ":" + twoDigits(minutesLeft % 60) +
           " Hours to claim your Daily Reward!";
}
