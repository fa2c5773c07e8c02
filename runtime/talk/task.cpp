#include "talk/task.h"

#include <utility>

#include "talk/task_runner.h"

namespace talk_base {

Task::Task(TaskParent* parent) : TaskParent(parent->runner_), parent_(parent) { parent->children_.push_back(this); }

Task::~Task() {
    StopAndDeleteChildren();
    std::erase(parent_->children_, this);
    runner_->Unschedule(this);
}

void Task::Start() {
    if (state_ != STATE_INIT) return;
    ChangeState(STATE_START);
    Wake();
}

void Task::Wake() {
    if (state_ == STATE_INIT) return;
    is_woken_ = true;
    runner_->Schedule(this);
}

void Task::Error() { SetFinalState(STATE_ERROR); }

void Task::Abort() { SetFinalState(STATE_DONE); }

void Task::Stop() {
    if (!std::exchange(is_stopped_, true)) Abort();
}

void Task::set_timeout_seconds(int seconds) {
    timeout_seconds_ = seconds;
    RestartTimeout();
}

Task* Task::GetParent(int code) { return parent_->GetParent(code); }

std::string Task::GetStateName(int state) const {
    switch (state) {
        case STATE_BLOCKED:
            return "BLOCKED";
        case STATE_INIT:
            return "INIT";
        case STATE_START:
            return "START";
        case STATE_DONE:
            return "DONE";
        case STATE_ERROR:
            return "ERROR";
        case STATE_RESPONSE:
            return "RESPONSE";
        default:
            return std::to_string(state);
    }
}

int Task::Process(int state) {
    switch (state) {
        case STATE_START:
            return ProcessStart();
        case STATE_RESPONSE:
            return ProcessResponse();
        default:
            return STATE_ERROR;
    }
}

int Task::ProcessResponse() { return STATE_DONE; }

int Task::OnTimeout() { return STATE_DONE; }

void Task::RunSteps() {
    // Run the step before handling the timeout, so that a reply that came at the last moment is not lost.
    bool ready = std::exchange(is_woken_, false);
    while (!IsDone()) {
        int next = ready ? Process(state_) : STATE_BLOCKED;
        if (next == STATE_BLOCKED && has_timed_out_ && !IsDone()) {
            RestartTimeout();
            next = OnTimeout();
        }
        if (next == STATE_BLOCKED) return;
        ChangeState(next);
        ready = true;
    }
}

void Task::ChangeState(int state) {
    // If the step itself has ended the task, its final state must not change.
    if (IsDone() || state == state_) return;
    state_ = state;
    RestartTimeout();
}

void Task::SetFinalState(int state) {
    if (!IsDone()) state_ = state;
    runner_->Schedule(this);
}

void Task::RestartTimeout() {
    has_timed_out_ = false;
    if (timeout_seconds_ > 0 && !runner_->is_being_destroyed_) {
        deadline_ms_ = runner_->CurrentTime() + static_cast<std::uint64_t>(timeout_seconds_) * 1000;
    }
}

void Task::RestartAllTimeouts() {
    RestartTimeout();
    for (Task* child : children_) child->RestartAllTimeouts();
}

void Task::CheckTimeouts(std::uint64_t now_ms) {
    if (timeout_seconds_ > 0 && state_ != STATE_INIT && !IsDone() && now_ms >= deadline_ms_) {
        has_timed_out_ = true;
        runner_->Schedule(this);
    }
    for (Task* child : children_) child->CheckTimeouts(now_ms);
}

void Task::StopAndDelete() {
    StopAndDeleteChildren();
    if (!std::exchange(is_stopped_, true)) Stop();
    delete this;
}

}  // namespace talk_base
