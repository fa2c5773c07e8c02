/*
 * Checks the order in which tasks run, time out, stop and are deleted, without threads or real
 * time. Waking a task only sets a flag in the runner, and the tasks run when the test calls
 * RunRequestedTasks(), so a test can act between a wake and the run. Scripted tasks write their
 * steps to a shared string: "t:START" for a step, "!t" for Stop() and "~t" for the destructor. The
 * tests create tasks with new and leave their deletion to the runner.
 */
#include "talk/task.h"

#include <gtest/gtest.h>

#include <functional>
#include <stdexcept>
#include <string>
#include <utility>

#include "talk/task_runner.h"

using talk_base::Task;
using talk_base::TaskParent;
using talk_base::TaskRunner;

namespace {

constexpr int kClientCode = 0x1234;

// A task runner whose time and pending run requests are set by the test.
class ManualTaskRunner : public TaskRunner {
public:
    void WakeTasks() override { is_run_requested = true; }
    std::uint64_t CurrentTime() override { return now; }

    // The flag is cleared before the tasks run, so a wake during RunTasks() leads to another round
    // instead of being lost.
    void RunRequestedTasks() {
        while (std::exchange(is_run_requested, false)) RunTasks();
    }
    // The poll comes after the change of time, as it is what notices expired timeouts. It only
    // wakes the tasks, so they must be run afterwards.
    void AdvanceTime(std::uint64_t milliseconds) {
        now += milliseconds;
        PollTasks();
        RunRequestedTasks();
    }

    std::uint64_t now = 1;
    bool is_run_requested = false;
};

// A task that logs its steps under its name. The test provides functions that return the next state after each step and
// timeout.
class ScriptedTask : public Task {
public:
    using StateFunction = std::function<int(ScriptedTask&)>;

    ScriptedTask(TaskParent* parent, std::string name, std::string& log, StateFunction step = {},
                 StateFunction timeout = {})
        : Task(parent), name_(std::move(name)), log_(log), step_(std::move(step)), timeout_(std::move(timeout)) {}
    ~ScriptedTask() override { log_ += " ~" + name_; }

    void Stop() override {
        log_ += " !" + name_;
        Task::Stop();
    }
    // Answers to kClientCode with the task itself, so a search that starts at a descendant ends at
    // the nearest scripted task above it.
    Task* GetParent(int code) override { return code == kClientCode ? this : Task::GetParent(code); }
    std::string GetStateName(int state) const override { return state == 5 ? "OWN" : Task::GetStateName(state); }

protected:
    int Process(int state) override {
        log_ += " " + name_ + ":" + GetStateName(state);
        // State 5 belongs to this class and ends the task. Other states go to the base class,
        // which calls ProcessStart() or ProcessResponse().
        return state == 5 ? int{STATE_DONE} : Task::Process(state);
    }
    int ProcessStart() override { return step_ ? step_(*this) : int{STATE_BLOCKED}; }
    int ProcessResponse() override { return step_ ? step_(*this) : int{STATE_BLOCKED}; }
    int OnTimeout() override {
        log_ += " " + name_ + ":timeout";
        return timeout_ ? timeout_(*this) : Task::OnTimeout();
    }

private:
    std::string name_;
    // The destructor still writes here, so a test must declare the string before the runner, which
    // deletes its remaining tasks when it is destroyed.
    std::string& log_;
    StateFunction step_;
    StateFunction timeout_;
};

}  // namespace

TEST(Task, RunsUntilBlockedAndIsDeletedWhenDone) {
    std::string log;
    ManualTaskRunner runner;
    int answer = Task::STATE_BLOCKED;
    auto* task = new ScriptedTask(&runner, "t", log, [&](ScriptedTask&) { return answer; });
    task->Wake();
    EXPECT_FALSE(runner.is_run_requested) << "the task has not been started";
    task->Start();
    EXPECT_EQ(log, "") << "the task must not run inside Start()";
    runner.RunRequestedTasks();
    // Waking a blocked task repeats the step of its current state, which gives the second
    // "t:START".
    task->Wake();
    runner.RunRequestedTasks();
    EXPECT_EQ(log, " t:START t:START");
    EXPECT_EQ(task->GetState(), Task::STATE_START);
    EXPECT_FALSE(runner.AllTasksEnded());

    log.clear();
    // The step now returns the task's own state, which runs in the same round and ends the task.
    // The pointer must not be used after that.
    answer = 5;
    task->Wake();
    runner.RunRequestedTasks();
    EXPECT_EQ(log, " t:START t:OWN !t ~t");
    EXPECT_TRUE(runner.AllTasksEnded());
}

TEST(Task, StepRunsAgainWhenItReturnsTheCurrentState) {
    std::string log;
    ManualTaskRunner runner;
    int waiting = 3;
    auto* listener = new ScriptedTask(&runner, "l", log, [&](ScriptedTask&) {
        // The values 3, 2 and 1 repeat the step and 0 blocks it, so a single wake gives four runs.
        return waiting-- > 0 ? int{Task::STATE_START} : int{Task::STATE_BLOCKED};
    });
    listener->Start();
    runner.RunRequestedTasks();
    EXPECT_EQ(log, " l:START l:START l:START l:START");
}

TEST(Task, TimeoutRestartsWithEachChangeOfState) {
    std::string log;
    ManualTaskRunner runner;
    int answer = Task::STATE_BLOCKED;
    auto* task = new ScriptedTask(
        &runner, "t", log, [&](ScriptedTask&) { return std::exchange(answer, Task::STATE_BLOCKED); },
        [&](ScriptedTask& self) {
            return self.GetState() == Task::STATE_RESPONSE ? int{Task::STATE_START} : int{Task::STATE_DONE};
        });
    task->set_timeout_seconds(30);
    runner.AdvanceTime(60000);
    EXPECT_EQ(log, "") << "a request that was never sent has no timeout";
    task->Start();
    runner.RunRequestedTasks();
    // Uses up 20 s of the limit in STATE_START. If the change to STATE_RESPONSE did not restart
    // the timeout, it would expire 10 s later, within the next 29999 ms.
    runner.AdvanceTime(20000);

    answer = Task::STATE_RESPONSE;
    task->Wake();
    runner.RunRequestedTasks();
    log.clear();
    runner.AdvanceTime(29999);
    EXPECT_EQ(log, "");
    // Reaches the full 30 s without a poll, so the wake below runs the normal step although the
    // time is up.
    runner.now += 1;
    task->Wake();
    runner.RunRequestedTasks();
    EXPECT_EQ(log, " t:RESPONSE") << "only PollTasks checks the time";
    runner.PollTasks();
    EXPECT_EQ(log, " t:RESPONSE") << "PollTasks only wakes the task";
    runner.RunRequestedTasks();
    EXPECT_EQ(log, " t:RESPONSE t:timeout t:START") << "the timeout must start again";

    // The timeout has led to STATE_START, where the second function returns STATE_DONE, so the
    // next one ends the task.
    log.clear();
    runner.AdvanceTime(30000);
    EXPECT_EQ(log, " t:timeout !t ~t");
}

// The reply arrives after the poll has noticed the timeout, but before the task runs. It must still be accepted, so
// that the session is not closed.
TEST(Task, AcceptsAReplyThatArrivesBeforeTheTimeoutIsProcessed) {
    std::string log;
    ManualTaskRunner runner;
    bool replied = false;
    auto* task = new ScriptedTask(
        &runner, "t", log, [&](ScriptedTask&) { return replied ? int{Task::STATE_DONE} : int{Task::STATE_BLOCKED}; });
    task->set_timeout_seconds(30);
    task->Start();
    runner.RunRequestedTasks();
    // The time and the poll are set by hand, because AdvanceTime() would also run the task and
    // leave no gap for the reply.
    runner.now += 30000;
    runner.PollTasks();
    replied = true;
    task->Wake();
    runner.RunRequestedTasks();
    EXPECT_EQ(log, " t:START t:START !t ~t");
}

TEST(Task, ChildTasksAreDeletedBeforeTheirParents) {
    std::string log;
    const auto grow = [&](TaskParent* parent) {
        auto* client = new ScriptedTask(parent, "client", log);
        auto* child = new ScriptedTask(client, "child", log);
        auto* grandchild = new ScriptedTask(child, "grandchild", log);
        // The qualified call skips the override in the grandchild, which would return itself, and
        // so tests the search through the parents.
        EXPECT_EQ(grandchild->Task::GetParent(kClientCode), child);
        EXPECT_EQ(parent->GetParent(kClientCode), nullptr);
        client->set_timeout_seconds(30);
        client->Start();
        grandchild->Start();
        return client;
    };
    const std::string end = " !grandchild ~grandchild !child ~child !client ~client";
    {
        ManualTaskRunner runner;
        Task* client = grow(&runner);
        // The state changes at once, but the task and its descendants are deleted in the next run,
        // so GetState() may still be called here.
        client->Error();
        EXPECT_EQ(client->GetState(), Task::STATE_ERROR);
        client->Wake();
        runner.RunRequestedTasks();
        EXPECT_EQ(log, end);
        log.clear();
        // These tasks are left to the destructor of the runner, which must stop and delete them in
        // the same order, children first.
        grow(&runner);
    }
    EXPECT_EQ(log, end) << "when the runner is destroyed";
}

TEST(Task, CanCreateAndStopOtherTasksInAStep) {
    std::string log;
    ManualTaskRunner runner;
    auto* doomed = new ScriptedTask(&runner, "doomed", log);
    auto* stopped = new ScriptedTask(&runner, "stopped", log);
    doomed->Start();
    runner.RunRequestedTasks();
    log.clear();
    auto* busy = new ScriptedTask(&runner, "busy", log, [&](ScriptedTask& self) {
        (new ScriptedTask(&self, "under", log))->Start();
        (new ScriptedTask(&runner, "new", log))->Start();
        doomed->Abort();
        stopped->Stop();
        // The error takes precedence over the state returned below, so "busy:RESPONSE" is missing
        // from the log.
        self.Error();
        return int{Task::STATE_RESPONSE};
    });
    busy->Start();
    runner.RunRequestedTasks();
    // Stop() writes "!stopped" at once, while the deletion of that task waits until the step is
    // over. Abort() leaves both for later. The task "under" is deleted with its parent before it
    // has run, but "new" still runs in the same call.
    EXPECT_EQ(log, " busy:START !stopped !under ~under !busy ~busy new:START !doomed ~doomed ~stopped");
}

TEST(Task, ExceptionDoesNotStopOtherTasks) {
    std::string log;
    ManualTaskRunner runner;
    auto* broken =
        new ScriptedTask(&runner, "broken", log, [](ScriptedTask&) -> int { throw std::runtime_error("step"); });
    auto* sound = new ScriptedTask(&runner, "sound", log);
    broken->Start();
    sound->Start();
    EXPECT_THROW(runner.RunRequestedTasks(), std::runtime_error);
    // The second run must not repeat the broken step: "broken:START" is in the log once, although
    // the task still exists in that state.
    runner.RunRequestedTasks();
    EXPECT_EQ(log, " broken:START sound:START");
    EXPECT_EQ(broken->GetState(), Task::STATE_START);
}
