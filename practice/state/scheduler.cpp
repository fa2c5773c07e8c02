/*
 * Runs tasks in the order of their due times, and those with the same due time in the order in
 * which they were added.
 */
#include "practice/state/scheduler.h"

#include <algorithm>
#include <utility>

namespace practice {

void Scheduler::runAfter(Millis delay, std::function<void()> task) {
    tasks_.emplace(now_ + std::max<Millis>(delay, 0), std::move(task));
}

bool Scheduler::runTasksUntil(Millis time) {
    bool busy = false;
    while (!tasks_.empty() && tasks_.begin()->first <= time) {
        // Taking the task out first lets it call runAfter() while it runs. What it adds runs in
        // this loop too, if it is due by `time`.
        const auto due = tasks_.extract(tasks_.begin());
        now_ = due.key();
        due.mapped()();
        busy = true;
    }
    now_ = std::max(now_, time);
    return busy;
}

}  // namespace practice
