#pragma once

#include <cstdint>
#include <future>
#include <list>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <thread>
#include <utility>

#include "talk/message.h"

namespace talk_base {

class PhysicalSocketServer;

// A thread that runs messages one by one and serves the sockets of its socket server in between. Messages run in the
// order of their due time, then of posting. Post, Send and Clear may be called from any thread.
class Thread {
public:
    static constexpr int kForever = -1;

    // The server is lent and outlives the thread; without one the thread brings its own.
    explicit Thread(PhysicalSocketServer* server = nullptr);
    // Stops it. A derived class stops itself first, while its own members still stand.
    virtual ~Thread();
    Thread(const Thread&) = delete;
    Thread& operator=(const Thread&) = delete;

    // The library thread that the caller runs on, or null.
    static Thread* Current();

    // Messages posted before are kept until now.
    void Start();
    // In place of Start: the calling thread becomes this one, and runs its messages by calling ProcessMessages.
    void Adopt();
    // Finishes the current message, joins and drops all others, also those still to come. From another thread, or
    // from the adopted one.
    void Stop();

    void Post(MessageHandler* handler, int id = 0, std::unique_ptr<MessageData> data = nullptr);
    void PostDelayed(std::uint64_t milliseconds, MessageHandler* handler, int id = 0,
                     std::unique_ptr<MessageData> data = nullptr);

    // Returns when the handler has run, ahead of everything posted, or when the message was cleared. On the thread
    // itself, and when the thread does not run, the handler runs in place. What a handler throws never gets here.
    void Send(MessageHandler* handler, int id = 0, std::unique_ptr<MessageData> data = nullptr);

    // Whether somebody waits in Send or Stop. For work that cannot be interrupted otherwise.
    bool IsAwaited();

    // Takes away the handler's waiting messages, delayed ones too: those with the id, or all.
    void Clear(MessageHandler* handler, std::optional<int> id = std::nullopt);

    // Runs messages and serves sockets for that long, or until Stop. False when the thread is stopping.
    // An exception costs the message that threw it, and a line in the log. Under a manual clock, 0 runs all that is
    // due, and a longer time only ends when the clock is advanced.
    bool ProcessMessages(int milliseconds);

    PhysicalSocketServer* socketserver() const { return server_; }

    // Where the loop reports exceptions; null for standard error, where it starts. The text is no format.
    using LogHook = void (*)(int level, const char* tag, const char* text);
    static void SetLogHook(LogHook hook);

    // Has every thread look at the clock again.
    static void WakeAll();

private:
    // Whoever waits in Send goes on when this ends, whatever became of the message.
    class Sender {
    public:
        ~Sender() { done_.set_value(); }
        std::future<void> Done() { return done_.get_future(); }

    private:
        std::promise<void> done_;
    };

    struct Waiting {
        std::unique_ptr<Sender> sender;  // before the message, whose data is freed first
        Message message;
    };

    using Key = std::pair<std::uint64_t, std::uint64_t>;  // due time, order of posting
    enum class State { New, Running, Stopping, Stopped };

    friend class MessageHandler;
    static void ForgetHandler(MessageHandler* handler);

    // The next message, after the sockets had their turn; none when the time is up or the thread is stopping.
    std::optional<Waiting> Next(std::uint64_t wait);
    // Moves the messages out, for the caller to free without the lock.
    void Take(MessageHandler* handler, std::optional<int> id, std::list<Waiting>& taken);
    bool IsStopping();

    PhysicalSocketServer* server_;
    std::unique_ptr<PhysicalSocketServer> own_server_;
    std::thread thread_;

    std::mutex mutex_;  // guards all below
    State state_ = State::New;
    std::uint64_t posted_ = 0;
    std::map<Key, Waiting> queue_;
    std::list<Waiting> sent_;
};

}  // namespace talk_base
