/*
 * Checks the message queue of a thread: order, delays, removal, ownership of message data,
 * blocking sends, stopping and exceptions. Recorders note the ID of a message and then call a
 * function of the test, which can block the thread, clear messages or throw. Tests that attach the
 * thread to the current one process messages by hand, while the others start a real thread and use
 * latches or ProcessPostedMessages() to wait for it. Delays follow the manual clock where a test
 * creates one.
 */
#include "talk/thread.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <atomic>
#include <functional>
#include <latch>
#include <mutex>
#include <stdexcept>
#include <string>
#include <thread>
#include <utility>
#include <vector>

#include "talk/clock.h"
#include "talk/thread_helpers.h"

using talk_base::ManualClock;
using talk_base::Message;
using talk_base::MessageData;
using talk_base::MessageHandler;
using talk_base::Thread;
using talk_base::TypedMessageData;
using talk_test::ProcessPostedMessages;

namespace {

using Ids = std::vector<int>;

// Records the IDs of its messages, and calls the test's function for each of them.
class Recorder : public MessageHandler {
public:
    explicit Recorder(std::function<void(Message*)> on_message = {}) : on_message_(std::move(on_message)) {}

    void OnMessage(Message* message) override {
        {
            // The lock is released before the test's function runs, because that function may
            // block for long while another thread calls ids().
            const std::lock_guard lock(mutex_);
            ids_.push_back(message->id);
        }
        if (on_message_) on_message_(message);
    }

    Ids ids() {
        const std::lock_guard lock(mutex_);
        return ids_;
    }

private:
    std::function<void(Message*)> on_message_;
    std::mutex mutex_;
    Ids ids_;
};

struct CountedData : MessageData {
    // The parameter hides the member of the same name, but both refer to the same counter.
    explicit CountedData(std::atomic<int>& instance_count) : instance_count(instance_count) { ++instance_count; }
    ~CountedData() override { --instance_count; }
    std::atomic<int>& instance_count;
};

// Guards log_lines, as the hook is called on the thread whose handler threw.
std::mutex log_mutex;
std::vector<std::string> log_lines;

void RecordLog(int level, const char* tag, const char* text) {
    const std::lock_guard lock(log_mutex);
    log_lines.push_back(std::to_string(level) + tag + text);
}

}  // namespace

TEST(Thread, ProcessesAllMessagesFromSeveralThreadsInOrder) {
    constexpr int kEach = 2500;
    Thread thread;
    std::vector<Ids> seen(4);
    // The value of a message is its sender and the ID its position, so each list must be sorted,
    // however the four senders interleave. Only the thread writes to the lists, and they are read
    // after Stop().
    Recorder handler([&](Message* message) { seen[message->Value<int>()].push_back(message->id); });
    thread.Start();

    std::vector<std::thread> senders;
    for (int sender = 0; sender < 4; ++sender) {
        senders.emplace_back([&, sender] {
            for (int i = 0; i < kEach; ++i) {
                thread.Post(&handler, i, std::make_unique<TypedMessageData<int>>(sender));
            }
        });
    }
    for (std::thread& sender : senders) sender.join();
    ProcessPostedMessages(thread);
    thread.Stop();

    for (const Ids& ids : seen) {
        ASSERT_EQ(ids.size(), kEach);
        EXPECT_TRUE(std::is_sorted(ids.begin(), ids.end()));
    }
}

TEST(Thread, ProcessesMessagesByDueTimeAndThenByPostingOrder) {
    ManualClock clock;
    Thread thread;
    thread.AttachToCurrentThread();
    EXPECT_EQ(Thread::Current(), &thread);
    Recorder handler;

    thread.PostDelayed(15000, &handler, 4);
    thread.PostDelayed(5000, &handler, 2);
    thread.Post(&handler, 1);
    clock.Advance(5000);
    // Due at 5000 + 10000 = 15000 ms, the same time as message 4, which was posted earlier and
    // must therefore come first.
    thread.PostDelayed(10000, &handler, 5);
    thread.Post(&handler, 3);
    thread.ProcessMessages(0);
    EXPECT_EQ(handler.ids(), (Ids{1, 2, 3}));

    // The clock is now at 14999 ms, 1 ms before messages 4 and 5 are due.
    clock.Advance(9999);
    thread.ProcessMessages(0);
    EXPECT_EQ(handler.ids().size(), 3u);
    clock.Advance(1);
    thread.ProcessMessages(0);
    EXPECT_EQ(handler.ids(), (Ids{1, 2, 3, 4, 5}));

    thread.Stop();
    EXPECT_EQ(Thread::Current(), nullptr);
}

TEST(Thread, MessageHandlerCanStopTheThreadThatRunsIt) {
    Thread thread;
    thread.AttachToCurrentThread();
    Recorder handler([&](Message*) { thread.Stop(); });
    thread.Post(&handler, 1);
    thread.Post(&handler, 2);
    // Returns false because the thread was stopped, and does so despite the endless wait. Message
    // 2 remains unprocessed.
    EXPECT_FALSE(thread.ProcessMessages(Thread::kForever));
    EXPECT_EQ(handler.ids(), Ids{1});
}

TEST(Thread, WakesForADueMessageWhenTheClockIsAdvanced) {
    ManualClock clock;
    Thread thread;
    std::latch due(1);
    Recorder handler([&](Message*) { due.count_down(); });
    thread.Start();
    thread.PostDelayed(30000, &handler);
    // Lets the thread get past the delayed message, so that it has to be woken when the clock
    // changes. If it were not, the wait at the end would hang.
    ProcessPostedMessages(thread);
    EXPECT_FALSE(due.try_wait());
    clock.Advance(30000);
    due.wait();
}

TEST(Message, ThrowsWhenItsValueIsReadAsAnotherType) {
    Message message;
    EXPECT_THROW(message.Value<int>(), std::bad_cast);
    message.data = std::make_unique<TypedMessageData<std::string>>("text");
    EXPECT_THROW(message.Value<int>(), std::bad_cast);
    EXPECT_EQ(message.Value<std::string>(), "text");
}

TEST(Thread, DestroysMessageDataTogetherWithItsMessage) {
    std::atomic<int> alive = 0;
    const auto data = [&] { return std::make_unique<CountedData>(alive); };
    std::unique_ptr<MessageData> kept;
    Recorder handler([&](Message* message) {
        EXPECT_TRUE(message->data);
        // Moving the data out makes the test its owner, so it outlives the message.
        if (message->id == 7) kept = std::move(message->data);
    });
    Thread thread;
    // This message waits until the thread is started.
    thread.Post(&handler, 1, data());
    thread.Start();
    thread.Post(&handler, 7, data());
    ProcessPostedMessages(thread);
    EXPECT_EQ(alive, 1) << "the data that the handler has moved out must remain";
    kept.reset();

    // Of these two messages, the first Clear() removes the one with ID 2, which leaves one object
    // alive, and the second removes the rest.
    thread.PostDelayed(60000, &handler, 2, data());
    thread.PostDelayed(60000, &handler, 3, data());
    thread.Clear(&handler, 2);
    EXPECT_EQ(alive, 1);
    thread.Clear(&handler);
    EXPECT_EQ(alive, 0);
    {
        Recorder passing;
        thread.PostDelayed(60000, &passing, 4, data());
    }
    EXPECT_EQ(alive, 0) << "destroying a handler must remove its messages";

    // One message is pending when the thread stops and the next is posted after that. Neither is
    // handled, and the data of both must be destroyed.
    thread.PostDelayed(60000, &handler, 5, data());
    thread.Stop();
    thread.Post(&handler, 6, data());
    EXPECT_EQ(alive, 0);
    EXPECT_EQ(handler.ids(), (Ids{1, 7}));
}

TEST(Thread, ClearRemovesOnlyMessagesOfTheGivenHandler) {
    ManualClock clock;
    Thread thread;
    thread.AttachToCurrentThread();
    Recorder other;
    // Called while message 1 is being handled, this removes the waiting message 3 but must leave
    // message 2 of the other handler.
    Recorder handler([&](Message* message) { thread.Clear(message->handler); });
    thread.Post(&handler, 1);
    thread.Post(&other, 2);
    thread.Post(&handler, 3);
    thread.ProcessMessages(0);
    EXPECT_EQ(handler.ids(), Ids{1});
    EXPECT_EQ(other.ids(), Ids{2});
}

TEST(Thread, SentMessageIsHandledBeforeWaitingPostedMessages) {
    Thread thread;
    std::latch sending(1);
    Recorder slow([&](Message*) {
        sending.wait();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    });
    Recorder sent;
    constexpr std::size_t kWaiting = 2000;
    // At 1 ms or more each, these messages take at least 2 s. If the sent message had to queue
    // behind them, the slow handler would have recorded all 2000 IDs by the end.
    for (std::size_t i = 0; i < kWaiting; ++i) thread.Post(&slow);
    thread.Start();
    sending.count_down();
    thread.Send(&sent, 1);
    EXPECT_EQ(sent.ids(), Ids{1});
    thread.Clear(&slow);
    EXPECT_LT(slow.ids().size(), kWaiting);
}

TEST(Thread, SendCallsTheHandlerDirectlyWhenTheThreadIsNotRunning) {
    std::thread::id ran_on;
    Recorder handler([&](Message*) { ran_on = std::this_thread::get_id(); });
    Thread thread;
    thread.Send(&handler, 1);
    EXPECT_EQ(ran_on, std::this_thread::get_id()) << "the thread was never started";

    thread.Start();
    // Sends from the thread to itself. Waiting for its own queue would block the thread forever,
    // so the handler must be called directly.
    Recorder nested([&](Message*) { thread.Send(&handler, 2); });
    thread.Send(&nested);
    EXPECT_NE(ran_on, std::this_thread::get_id());
    EXPECT_EQ(handler.ids(), (Ids{1, 2}));

    thread.Stop();
    thread.Send(&handler, 3);
    EXPECT_EQ(ran_on, std::this_thread::get_id()) << "the thread has stopped";
}

TEST(Thread, SendReturnsWhenItsMessageIsCleared) {
    Thread thread;
    std::latch running(1), go_on(1);
    // Keeps the thread inside a handler, so that the message sent below stays in the queue until
    // it is cleared.
    Recorder busy([&](Message*) {
        running.count_down();
        go_on.wait();
    });
    Recorder never;
    thread.Start();
    thread.Post(&busy);
    running.wait();
    std::atomic<bool> returned = false;
    // Send() blocks, so it needs a thread of its own. The test clears repeatedly because the first
    // calls may come before the message is queued.
    std::thread sender([&] {
        thread.Send(&never);
        returned = true;
    });
    while (!returned) thread.Clear(&never);
    go_on.count_down();
    sender.join();
    thread.Stop();
    EXPECT_TRUE(never.ids().empty());
}

TEST(Thread, SendReturnsWhenTheThreadStopsFirst) {
    Thread thread;
    std::latch running(1), stopping(1), go_on(1);
    Recorder busy([&](Message*) {
        running.count_down();
        // Processes messages inside the handler until Stop() has been requested, then holds the
        // thread there. This opens a gap in which a message can be sent to a thread that is
        // stopping but has not ended.
        while (thread.ProcessMessages(1)) {
        }
        stopping.count_down();
        go_on.wait();
    });
    Recorder late(
        [](Message*) { EXPECT_EQ(Thread::Current(), nullptr) << "the message may only be processed by its sender"; });
    thread.Start();
    thread.Post(&busy);
    running.wait();
    // Stop() is called on another thread, so that this one stays free to release the busy handler.
    std::thread stopper([&] { thread.Stop(); });
    stopping.wait();
    std::thread sender([&] { thread.Send(&late); });
    // Lets Send() begin before the thread has stopped, in most runs. The test must pass in either order.
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    go_on.count_down();
    stopper.join();
    sender.join();
}

TEST(Thread, LogsAnExceptionAndContinuesWithTheNextMessage) {
    log_lines.clear();
    Thread::SetExceptionLogHook(RecordLog);
    Recorder handler([](Message* message) {
        if (message->id == 1) throw std::runtime_error("100%s");
        // An int is not derived from std::exception, so this case is logged as unknown and without
        // a text. Send() must return even though the handler throws.
        if (message->id == 2) throw 2;
    });
    Thread thread;
    thread.Start();
    thread.Post(&handler, 1);
    ProcessPostedMessages(thread);
    thread.Send(&handler, 2);
    thread.Send(&handler, 3);
    thread.Stop();
    // The hook is shared by all threads, so it is removed for the tests that follow.
    Thread::SetExceptionLogHook(nullptr);
    EXPECT_EQ(handler.ids(), (Ids{1, 2, 3}));
    // The "%s" must appear unchanged, which shows that the text of an exception is not used as a
    // format.
    EXPECT_EQ(log_lines, (std::vector<std::string>{"1Thread::ProcessMessages Known Exception caught : 100%s",
                                                   "1Thread::ProcessMessages Unknown Exception caught"}));
}
