#pragma once

#include <cstdint>
#include <deque>

#include "talk/task_parent.h"

namespace talk_base {

// The root of a tree of tasks, which all run on one thread. A derived class makes that thread call RunTasks.
class TaskRunner : public TaskParent {
public:
    TaskRunner() : TaskParent(this) {}
    // Ends all tasks. It does not call WakeTasks and CurrentTime, because the derived class has already been destroyed.
    ~TaskRunner() override;

    // Must cause a call of RunTasks soon, but not during this call.
    virtual void WakeTasks() = 0;
    // Returns the current time in milliseconds.
    virtual std::uint64_t CurrentTime() = 0;

    // Runs the steps of all tasks that are ready.
    void RunTasks();
    // Makes all tasks ready whose timeout has passed. The next RunTasks calls OnTimeout of those that still have to
    // wait. Timeouts are checked only here, so their precision depends on how often this function is called.
    void PollTasks();
    // Gives all tasks their full time again.
    void RestartTimeouts();
    bool AllTasksEnded() const;

    Task* GetParent(int code) override;

private:
    friend class Task;

    void Schedule(Task* task);
    void Unschedule(Task* task);

    std::deque<Task*> ready_tasks_;
    bool is_running_ = false;
    bool is_being_destroyed_ = false;
};

}  // namespace talk_base
