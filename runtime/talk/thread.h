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

// A thread that handles messages one after another, and the events of its socket server between them. Posted messages
// are handled in the order of their due time. If that is equal, they are handled in the order in which they were
// posted. Post, Send and Clear may be called from any thread.
class Thread {
public:
    static constexpr int kForever = -1;

    // The caller owns `server`, which must outlive the thread. If it is null, the thread creates its own socket server.
    explicit Thread(PhysicalSocketServer* server = nullptr);
    // Stops the thread. The destructor of a derived class must call Stop first, while its own members still exist.
    virtual ~Thread();
    Thread(const Thread&) = delete;
    Thread& operator=(const Thread&) = delete;

    // Returns the Thread object of the calling thread, or null if it has none.
    static Thread* Current();

    // Starts the thread, which also handles the messages that were posted earlier.
    void Start();
    // Attaches this object to the calling thread instead of starting a new thread. The calling thread handles the
    // messages when it calls ProcessMessages.
    void AttachToCurrentThread();
    // Waits until the current message has been handled, and ends the thread. All other messages are deleted, including
    // those that are posted later. After Start, must be called from another thread. After AttachToCurrentThread, must
    // be called from the attached thread.
    void Stop();

    void Post(MessageHandler* handler, int id = 0, std::unique_ptr<MessageData> data = nullptr);
    void PostDelayed(std::uint64_t milliseconds, MessageHandler* handler, int id = 0,
                     std::unique_ptr<MessageData> data = nullptr);

    // Sends a message that is handled before all posted messages, and waits until it has been handled or deleted. If
    // the thread does not run, or is the calling thread itself, the handler is called directly. Exceptions of the
    // handler do not reach the caller.
    void Send(MessageHandler* handler, int id = 0, std::unique_ptr<MessageData> data = nullptr);

    // Returns whether a message from Send is waiting, or Stop has been called. A long operation on this thread should
    // check this repeatedly and end early, because the other thread has to wait until the operation ends.
    bool HasWaitingCaller();

    // Handles messages and socket events for the given time, or until Stop is called. Returns false if it has ended
    // because of Stop. An exception of a handler is logged, and the next message is handled. While a ManualClock
    // exists, pass 0 to handle everything that is due. A longer time ends only when the clock is advanced.
    bool ProcessMessages(int milliseconds);

    PhysicalSocketServer* socket_server() const { return socket_server_; }

    // Sets the function that logs the exceptions of handlers. Null restores the default, which writes to standard
    // error. `text` is not a format string.
    using LogHook = void (*)(int level, const char* tag, const char* text);
    static void SetExceptionLogHook(LogHook hook);

    // Wakes all threads, so that they read the clock again.
    static void WakeAllThreads();

private:
    // Send returns when this object is destroyed. So it also returns if the message is removed without being handled.
    class SendCompletion {
    public:
        ~SendCompletion() { promise_.set_value(); }
        std::future<void> GetFuture() { return promise_.get_future(); }

    private:
        std::promise<void> promise_;
    };

    struct QueuedMessage {
        // The destruction of `completion` lets Send return. `completion` is declared first, so it is destroyed last,
        // after the data of the message.
        std::unique_ptr<SendCompletion> completion;
        Message message;
    };

    using QueueKey = std::pair<std::uint64_t, std::uint64_t>;  // due time, order of posting
    enum class State { New, Running, Stopping, Stopped };

    friend class MessageHandler;
    static void RemoveMessagesOf(MessageHandler* handler);

    // Handles socket events and returns the next message. Returns nullopt if there is none within the given time, or if
    // the thread is stopping.
    std::optional<QueuedMessage> WaitForNextMessage(std::uint64_t max_wait_ms);
    // Moves the matching messages into `extracted`. The caller must hold no lock when it deletes them.
    void ExtractMessages(MessageHandler* handler, std::optional<int> id, std::list<QueuedMessage>& extracted);
    bool IsStopping();

    PhysicalSocketServer* socket_server_;
    std::unique_ptr<PhysicalSocketServer> own_socket_server_;
    std::thread thread_;

    std::mutex mutex_;  // protects all members below
    State state_ = State::New;
    std::uint64_t post_count_ = 0;
    std::map<QueueKey, QueuedMessage> posted_messages_;
    std::list<QueuedMessage> sent_messages_;

public:  // The rest of this class is unused so far, but kept for later features.
    // Removes the waiting messages for the handler, including delayed ones. If `id` is given, only messages with this
    // id are removed.
    void Clear(MessageHandler* handler, std::optional<int> id = std::nullopt);
};

}  // namespace talk_base
