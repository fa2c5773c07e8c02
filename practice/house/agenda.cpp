/*
 * Runs delayed deeds in order of due time, with the clock standing at each deed's own moment while
 * it runs.
 */
#include "practice/house/agenda.h"

#include <algorithm>
#include <utility>

namespace practice {

void Agenda::after(Millis delay, std::function<void()> deed) {
    deeds_.emplace(now_ + std::max<Millis>(delay, 0), std::move(deed));
}

bool Agenda::advanceTo(Millis time) {
    bool busy = false;
    while (!deeds_.empty() && deeds_.begin()->first <= time) {
        // Taken out before it runs, since a deed may itself call `after`.
        const auto due = deeds_.extract(deeds_.begin());
        now_ = due.key();
        due.mapped()();
        busy = true;
    }
    now_ = std::max(now_, time);
    return busy;
}

}  // namespace practice
