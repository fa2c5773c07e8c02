#pragma once

#include <vector>

namespace talk_base {

class Task;
class TaskRunner;

// The base of everything that can have child tasks: tasks, and the runner at the root of the tree. It owns its child
// tasks.
class TaskParent {
public:
    virtual ~TaskParent() = default;
    TaskParent(const TaskParent&) = delete;
    TaskParent& operator=(const TaskParent&) = delete;

    // Returns the nearest task with this code, from this task up to the root of the tree, or null.
    virtual Task* GetParent(int code) = 0;

protected:
    explicit TaskParent(TaskRunner* runner) : runner_(runner) {}

    // Stops and deletes all child tasks, each of them after its own child tasks.
    void StopAndDeleteChildren();

private:
    friend class Task;
    friend class TaskRunner;

    TaskRunner* const runner_;
    std::vector<Task*> children_;
};

}  // namespace talk_base
