#pragma once

#include <cstdint>
#include <deque>

#include "talk/task_parent.h"

namespace talk_base {

// The top of a tree of tasks, all on one thread. A derived class says how the thread is asked to call RunTasks.
class TaskRunner : public TaskParent {
public:
    TaskRunner() : TaskParent(this) {}
    // Ends every task, without asking anything of the derived class, which is gone by then.
    ~TaskRunner() override;

    // Must see to it that RunTasks is called soon, but not inside this call.
    virtual void WakeTasks() = 0;
    // In milliseconds.
    virtual std::uint64_t CurrentTime() = 0;

    // Steps the tasks that are ready.
    void RunTasks();
    // Wakes the tasks whose time is up; their OnTimeout runs in the RunTasks that follows. Nothing else looks at
    // time-outs, so they are as exact as this is frequent.
    void PollTasks();
    bool AllTasksEnded() const;

    Task* GetParent(int code) override;

private:
    friend class Task;

    void Schedule(Task* task);
    void Forget(Task* task);

    std::deque<Task*> ready_;
    bool running_ = false;
    bool ending_ = false;
};

}  // namespace talk_base
