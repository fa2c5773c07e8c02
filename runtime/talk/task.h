#pragma once

#include <cstdint>
#include <string>

#include "talk/task_parent.h"

namespace talk_base {

// Work that goes on in steps between waits, on its runner's thread. Make it with new: its parent owns it from then
// on, started or not, and the runner deletes it after it has ended, never inside one of its steps. To end it early,
// call Abort.
//
// Each step answers with the next state. A ready task is stepped until it answers blocked, done or error; blocked
// keeps the state, and the next Wake runs the same step again.
class Task : public TaskParent {
public:
    enum {
        STATE_BLOCKED = -1,  // only an answer
        STATE_INIT = 0,
        STATE_START = 1,
        STATE_DONE = 2,
        STATE_ERROR = 3,
        STATE_RESPONSE = 4,
        // Derived classes go on from 5.
    };

    explicit Task(TaskParent* parent);
    ~Task() override;

    void Start();
    // Has the runner step it soon, never inside this call. Before Start it does nothing.
    void Wake();
    void Error();
    void Abort();

    int GetState() const { return state_; }
    bool IsDone() const { return state_ == STATE_DONE || state_ == STATE_ERROR; }
    bool HasError() const { return state_ == STATE_ERROR; }

    // 0 for none. The time runs anew from this call, from Start, from every change of state and after each time-out.
    // It is noticed at the runner's next PollTasks.
    void set_timeout_seconds(int seconds);

    Task* GetParent(int code) override;
    virtual std::string GetStateName(int state) const;

    // Called once, at the end, after all tasks below have gone. An override ends by calling this one.
    virtual void Stop();

protected:
    virtual int Process(int state);
    virtual int ProcessStart() = 0;
    virtual int ProcessResponse();
    // The next state; STATE_START begins again.
    virtual int OnTimeout();

private:
    friend class TaskParent;
    friend class TaskRunner;

    void Run();
    void Enter(int state);
    void Finish(int state);
    void RestartTimeout();
    void Poll(std::uint64_t now);
    void End();

    TaskParent* const parent_;
    int state_ = STATE_INIT;
    bool woken_ = false;
    bool timed_out_ = false;
    bool stopped_ = false;
    int timeout_seconds_ = 0;
    std::uint64_t timeout_at_ = 0;
};

}  // namespace talk_base
