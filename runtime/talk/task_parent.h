#pragma once

#include <vector>

namespace talk_base {

class Task;
class TaskRunner;

// What a task can be made under: another task, or the runner at the top. It owns the tasks under it.
class TaskParent {
public:
    virtual ~TaskParent() = default;
    TaskParent(const TaskParent&) = delete;
    TaskParent& operator=(const TaskParent&) = delete;

    // The nearest task from here upwards that answers to the code, or null.
    virtual Task* GetParent(int code) = 0;

protected:
    explicit TaskParent(TaskRunner* runner) : runner_(runner) {}

    // Stops and deletes every task below, the lowest first.
    void EndChildren();

private:
    friend class Task;
    friend class TaskRunner;

    TaskRunner* const runner_;
    std::vector<Task*> children_;
};

}  // namespace talk_base
