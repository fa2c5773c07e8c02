#include "talk/task_runner.h"

#include <algorithm>

#include "talk/task.h"

namespace talk_base {

TaskRunner::~TaskRunner() {
    ending_ = true;
    EndChildren();
}

void TaskRunner::RunTasks() {
    if (running_) return;
    running_ = true;
    try {
        // Run only the tasks that are ready now. Otherwise tasks that keep waking each other would block messages and
        // sockets.
        for (std::size_t left = ready_.size(); left > 0 && !ready_.empty(); --left) {
            Task* const task = ready_.front();
            ready_.pop_front();
            task->Run();
            if (task->IsDone()) task->End();
        }
    } catch (...) {
        running_ = false;
        if (!ready_.empty()) WakeTasks();
        throw;
    }
    running_ = false;
}

void TaskRunner::PollTasks() {
    const std::uint64_t now = CurrentTime();
    for (Task* task : children_) task->Poll(now);
}

bool TaskRunner::AllTasksEnded() const {
    return std::all_of(children_.begin(), children_.end(), [](const Task* task) { return task->IsDone(); });
}

Task* TaskRunner::GetParent(int) { return nullptr; }

void TaskRunner::Schedule(Task* task) {
    if (ending_ || std::find(ready_.begin(), ready_.end(), task) != ready_.end()) return;
    ready_.push_back(task);
    WakeTasks();
}

void TaskRunner::Forget(Task* task) { std::erase(ready_, task); }

}  // namespace talk_base
