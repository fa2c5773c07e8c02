#include "talk/task_runner.h"

#include <algorithm>

#include "talk/task.h"

namespace talk_base {

TaskRunner::~TaskRunner() {
    is_being_destroyed_ = true;
    StopAndDeleteChildren();
}

void TaskRunner::RunTasks() {
    if (is_running_) return;
    is_running_ = true;
    try {
        // Run only the tasks that are ready now. Otherwise tasks that keep waking each other would block messages and
        // sockets.
        for (std::size_t left = ready_tasks_.size(); left > 0 && !ready_tasks_.empty(); --left) {
            Task* const task = ready_tasks_.front();
            ready_tasks_.pop_front();
            task->RunSteps();
            if (task->IsDone()) task->StopAndDelete();
        }
    } catch (...) {
        is_running_ = false;
        if (!ready_tasks_.empty()) WakeTasks();
        throw;
    }
    is_running_ = false;
}

void TaskRunner::PollTasks() {
    const std::uint64_t now = CurrentTime();
    for (Task* task : children_) task->CheckTimeouts(now);
}

void TaskRunner::RestartTimeouts() {
    for (Task* task : children_) task->RestartAllTimeouts();
}

bool TaskRunner::AllTasksEnded() const {
    return std::all_of(children_.begin(), children_.end(), [](const Task* task) { return task->IsDone(); });
}

Task* TaskRunner::GetParent(int) { return nullptr; }

void TaskRunner::Schedule(Task* task) {
    if (is_being_destroyed_ || std::find(ready_tasks_.begin(), ready_tasks_.end(), task) != ready_tasks_.end()) return;
    ready_tasks_.push_back(task);
    WakeTasks();
}

void TaskRunner::Unschedule(Task* task) { std::erase(ready_tasks_, task); }

}  // namespace talk_base
