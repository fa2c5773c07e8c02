#pragma once

#include <cstdint>
#include <string>

#include "talk/task_parent.h"

namespace talk_base {

// Work that is done in steps and can wait between them. It runs on its runner's thread. Create a task with `new`. Its
// parent then owns the task, even if it is never started. The runner deletes the task after it has ended, but never
// during one of its steps. Call Abort to end it early.
//
// Each step returns the next state. When a task is ready, the runner calls its steps until one returns STATE_BLOCKED,
// STATE_DONE or STATE_ERROR. STATE_BLOCKED does not change the state, so the next Wake runs the same step again.
class Task : public TaskParent {
public:
    enum {
        STATE_BLOCKED = -1,  // returned by a step that has to wait; never the state of a task
        STATE_INIT = 0,
        STATE_START = 1,
        STATE_DONE = 2,
        STATE_ERROR = 3,
        STATE_RESPONSE = 4,
        // Derived classes define their own states from 5.
    };

    explicit Task(TaskParent* parent);
    ~Task() override;

    void Start();
    // Makes the runner call the next step soon, but not during this call. Does nothing before Start.
    void Wake();
    void Error();
    void Abort();

    int GetState() const { return state_; }
    bool IsDone() const { return state_ == STATE_DONE || state_ == STATE_ERROR; }

    // Sets the timeout; 0 means none. The time starts again with this call, with Start, with every change of the state
    // and after every timeout. Only TaskRunner::PollTasks checks whether it has passed.
    void set_timeout_seconds(int seconds);

    Task* GetParent(int code) override;
    virtual std::string GetStateName(int state) const;

    // Called once, before the task is deleted and after its child tasks have been deleted. An override must call this
    // function as its last step.
    virtual void Stop();

protected:
    virtual int Process(int state);
    virtual int ProcessStart() = 0;
    virtual int ProcessResponse();
    // Returns the next state. STATE_START restarts the task.
    virtual int OnTimeout();

private:
    friend class TaskParent;
    friend class TaskRunner;

    void RunSteps();
    void ChangeState(int state);
    void SetFinalState(int state);
    void RestartTimeout();
    void RestartAllTimeouts();  // of this task and its child tasks
    void CheckTimeouts(std::uint64_t now_ms);
    void StopAndDelete();

    TaskParent* const parent_;
    int state_ = STATE_INIT;
    bool is_woken_ = false;
    bool has_timed_out_ = false;
    bool is_stopped_ = false;
    int timeout_seconds_ = 0;
    std::uint64_t deadline_ms_ = 0;
};

}  // namespace talk_base
