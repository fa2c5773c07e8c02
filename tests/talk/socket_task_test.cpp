/*
 * Runs a question and answer exchange over real loopback sockets, while a manual clock decides
 * when polls and timeouts are due. The server and the client each have a thread of their own. A
 * finished connection starts the client's task, and arriving bytes set a flag and wake it. Its
 * steps add lines with the elapsed seconds to a list, which the test compares at the end. The
 * clock may advance only after an expected answer has been recorded, because socket data arrives
 * in real time.
 */
#include <gtest/gtest.h>

#include <chrono>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <utility>
#include <vector>

#include "talk/async_socket.h"
#include "talk/clock.h"
#include "talk/physical_socket_server.h"
#include "talk/task.h"
#include "talk/task_runner.h"
#include "talk/thread.h"
#include "talk/thread_helpers.h"

using namespace talk_base;

namespace {

// Answers the first `answer_count` questions ("?") with "!", and ignores all others.
class Server : public sigslot::has_slots<> {
public:
    explicit Server(int answer_count) : remaining_answers_(answer_count) {
        thread_.Start();
        talk_test::CallbackHandler open([this](Message*) {
            listener_ = thread_.socket_server()->CreateAsyncSocket(AF_INET);
            listener_->Bind(SocketAddress("127.0.0.1", 0));
            listener_->Listen(1);
            address_ = listener_->GetLocalAddress();
            listener_->SignalReadEvent.connect(this, &Server::OnConnection);
        });
        // Send() returns after the handler has run, so address_ is set before the constructor ends
        // and the handler on the stack is no longer needed.
        thread_.Send(&open);
    }
    ~Server() { thread_.Stop(); }

    const SocketAddress& address() const { return address_; }

private:
    void OnConnection(AsyncSocket* listener) {
        connection_ = listener->Accept(nullptr);
        connection_->SignalReadEvent.connect(this, &Server::OnQuestion);
    }
    void OnQuestion(AsyncSocket* connection) {
        char question;
        while (connection->Recv(&question, 1) == 1) {
            // With 2 answers, the counter is 2 and 1 for the answered questions and 0 for the
            // third, which is read but gets no reply.
            if (remaining_answers_-- > 0) connection->Send("!", 1);
        }
    }

    Thread thread_;
    SocketAddress address_;
    std::unique_ptr<AsyncSocket> listener_, connection_;
    int remaining_answers_;
};

// Sends a question, waits for the answer, and sends the next question 30 s later. Ends after 30 s without an answer.
class QuestionTask : public Task {
public:
    QuestionTask(TaskParent* parent, AsyncSocket* socket, std::function<void(const std::string&)> on_event)
        : Task(parent), socket_(socket), on_event_(std::move(on_event)) {
        set_timeout_seconds(30);
    }
    void OnAnswer() {
        is_answered_ = true;
        Wake();
    }

protected:
    enum { STATE_RESTING = 5 };

    // The resting state always blocks, so only the timeout moves the task on.
    int Process(int state) override { return state == STATE_RESTING ? int{STATE_BLOCKED} : Task::Process(state); }
    int ProcessStart() override {
        on_event_("asked");
        return socket_->Send("?", 1) == 1 ? STATE_RESPONSE : STATE_ERROR;
    }
    int ProcessResponse() override {
        // A wake without an answer leaves the task waiting. The flag is cleared so that an old
        // answer can't end the wait for the next one.
        if (!std::exchange(is_answered_, false)) return STATE_BLOCKED;
        on_event_("answered");
        return STATE_RESTING;
    }
    int OnTimeout() override {
        // The same 30 s limit serves two purposes: while resting it is the pause before the next
        // question, otherwise it ends the task.
        if (GetState() == STATE_RESTING) return STATE_START;
        on_event_("gave up");
        return STATE_DONE;
    }

private:
    AsyncSocket* socket_;
    std::function<void(const std::string&)> on_event_;
    bool is_answered_ = false;
};

// A minimal login: a thread with a socket and tasks, which are polled every 5 s.
class Client : public MessageHandler, public TaskRunner, public sigslot::has_slots<> {
public:
    explicit Client(const SocketAddress& server) : address_(server), thread_(&sockets_), start_time_(Time()) {
        thread_.Start();
        thread_.Post(this, kConnect);
        thread_.Post(this, kPoll);
    }
    ~Client() override {
        thread_.Clear(this);
        // Destroys the socket on the thread that uses it. This must come before Stop(), while the
        // thread still processes messages.
        thread_.Send(this, kEnd);
        thread_.Stop();
    }

    Thread& thread() { return thread_; }

    std::vector<std::string> events() {
        const std::lock_guard lock(mutex_);
        return events_;
    }

    void WaitForEvents(std::size_t event_count) {
        for (int i = 0; i < 10000 && events().size() < event_count; ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        // Waits until the task step that added the last line has ended.
        talk_test::ProcessPostedMessages(thread_);
    }

private:
    enum { kRun, kConnect, kPoll, kEnd };

    void OnMessage(Message* message) override {
        switch (message->id) {
            case kRun:
                RunTasks();
                break;
            case kConnect:
                socket_ = sockets_.CreateAsyncSocket(AF_INET);
                socket_->SignalConnectEvent.connect(this, &Client::OnConnected);
                socket_->SignalReadEvent.connect(this, &Client::OnAnswer);
                socket_->Connect(address_);
                break;
            case kPoll:
                PollTasks();
                thread_.PostDelayed(5000, this, kPoll);
                break;
            case kEnd:
                socket_.reset();
                break;
        }
    }
    // Tasks run from a later message, not inside the call that woke them. The message goes to the
    // calling thread, so tasks must be woken on the client's thread.
    void WakeTasks() override { Thread::Current()->Post(this, kRun); }
    std::uint64_t CurrentTime() override { return Time(); }

    void OnConnected(AsyncSocket* socket) {
        task_ = new QuestionTask(this, socket, [this](const std::string& what) {
            const std::lock_guard lock(mutex_);
            events_.push_back(std::to_string((Time() - start_time_) / 1000) + " s " + what);
        });
        task_->Start();
    }
    void OnAnswer(AsyncSocket* socket) {
        char answer;
        while (socket->Recv(&answer, 1) == 1) task_->OnAnswer();
    }

    const SocketAddress address_;
    // Must be declared before thread_, which is constructed with a pointer to it and must be
    // destroyed first.
    PhysicalSocketServer sockets_;
    Thread thread_;
    std::unique_ptr<AsyncSocket> socket_;
    QuestionTask* task_ = nullptr;
    const std::uint64_t start_time_;
    std::mutex mutex_;
    std::vector<std::string> events_;
};

}  // namespace

TEST(Task, SendsPeriodicRequestsUntilOneTimesOut) {
    ManualClock clock;
    Server server(2);
    Client client(server.address());
    client.WaitForEvents(2);
    // Each step makes one poll due. The two polls after 90 s show that the ended task asks nothing
    // more.
    for (int second = 5; second <= 100; second += 5) {
        clock.Advance(5000);
        talk_test::ProcessPostedMessages(client.thread());
        // Without this wait the clock could move on before the answer arrives, and the line would
        // read "35 s answered". At 60 s there is no answer to wait for.
        if (second == 30) client.WaitForEvents(4);
    }
    EXPECT_EQ(client.events(), (std::vector<std::string>{"0 s asked", "0 s answered", "30 s asked", "30 s answered",
                                                         "60 s asked", "90 s gave up"}));
}
