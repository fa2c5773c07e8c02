#include "talk/thread.h"

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <exception>
#include <string>
#include <vector>

#include "talk/clock.h"
#include "talk/physical_socket_server.h"

namespace talk_base {

namespace {

constexpr std::uint64_t kNoTimeLimit = PhysicalSocketServer::kForever;

thread_local Thread* current_thread = nullptr;

struct ThreadRegistry {
    std::mutex mutex;
    std::vector<Thread*> threads;
};

// Never destroyed, because message handlers that exist until the process ends still use it.
ThreadRegistry& GetThreadRegistry() {
    static ThreadRegistry& registry = *new ThreadRegistry;
    return registry;
}

void LogToStandardError(int, const char* tag, const char* text) { std::fprintf(stderr, "%s:%s\n", tag, text); }

std::atomic<Thread::LogHook> log_hook = LogToStandardError;

void LogException(const std::string& text) { log_hook.load()(1, "Thread::ProcessMessages", text.c_str()); }

// Returns false if `work` has thrown an exception.
template <class Work>
bool CatchAndLogExceptions(Work work) {
    try {
        work();
        return true;
    } catch (const std::exception& exception) {
        LogException(std::string(" Known Exception caught : ") + exception.what());
    } catch (...) {
        LogException(" Unknown Exception caught");
    }
    return false;
}

}  // namespace

MessageHandler::~MessageHandler() { Thread::RemoveMessagesOf(this); }

Thread::Thread(PhysicalSocketServer* server) : socket_server_(server) {
    if (!socket_server_) {
        own_socket_server_ = std::make_unique<PhysicalSocketServer>();
        socket_server_ = own_socket_server_.get();
    }
    ThreadRegistry& all = GetThreadRegistry();
    const std::lock_guard lock(all.mutex);
    all.threads.push_back(this);
}

Thread::~Thread() {
    Stop();
    ThreadRegistry& all = GetThreadRegistry();
    const std::lock_guard lock(all.mutex);
    std::erase(all.threads, this);
}

Thread* Thread::Current() { return current_thread; }

void Thread::Start() {
    const std::lock_guard lock(mutex_);
    if (state_ != State::New) return;
    state_ = State::Running;
    thread_ = std::thread([this] {
        current_thread = this;
        ProcessMessages(kForever);
    });
}

void Thread::AttachToCurrentThread() {
    const std::lock_guard lock(mutex_);
    if (state_ != State::New) return;
    state_ = State::Running;
    current_thread = this;
}

void Thread::Stop() {
    {
        const std::lock_guard lock(mutex_);
        if (state_ == State::Running) state_ = State::Stopping;
    }
    socket_server_->WakeUp();
    if (thread_.joinable()) thread_.join();
    if (current_thread == this) current_thread = nullptr;

    std::map<QueueKey, QueuedMessage> posted;
    std::list<QueuedMessage> sent;
    const std::lock_guard lock(mutex_);
    state_ = State::Stopped;
    posted.swap(posted_messages_);
    sent.swap(sent_messages_);
}

void Thread::Post(MessageHandler* handler, int id, std::unique_ptr<MessageData> data) {
    PostDelayed(0, handler, id, std::move(data));
}

void Thread::PostDelayed(std::uint64_t milliseconds, MessageHandler* handler, int id,
                         std::unique_ptr<MessageData> data) {
    {
        const std::lock_guard lock(mutex_);
        if (state_ == State::Stopped) return;
        posted_messages_.emplace(QueueKey(Time() + milliseconds, ++post_count_),
                                 QueuedMessage{nullptr, {handler, id, std::move(data)}});
    }
    if (current_thread != this) socket_server_->WakeUp();
}

void Thread::Send(MessageHandler* handler, int id, std::unique_ptr<MessageData> data) {
    Message message{handler, id, std::move(data)};
    if (current_thread != this) {
        std::future<void> done;
        {
            const std::lock_guard lock(mutex_);
            if (state_ == State::Running || state_ == State::Stopping) {
                auto completion = std::make_unique<SendCompletion>();
                done = completion->GetFuture();
                sent_messages_.push_back({std::move(completion), std::move(message)});
            }
        }
        if (done.valid()) {
            socket_server_->WakeUp();
            done.wait();
            return;
        }
    }
    CatchAndLogExceptions([&] { handler->OnMessage(&message); });
}

void Thread::RemoveMessagesOf(MessageHandler* handler) {
    std::list<QueuedMessage> cleared;
    ThreadRegistry& all = GetThreadRegistry();
    const std::lock_guard lock(all.mutex);
    for (Thread* thread : all.threads) thread->ExtractMessages(handler, std::nullopt, cleared);
}

void Thread::ExtractMessages(MessageHandler* handler, std::optional<int> id, std::list<QueuedMessage>& extracted) {
    const auto matches = [&](const QueuedMessage& waiting) {
        return waiting.message.handler == handler && (!id || waiting.message.id == *id);
    };
    const std::lock_guard lock(mutex_);
    for (auto each = posted_messages_.begin(); each != posted_messages_.end();) {
        if (matches(each->second)) {
            extracted.push_back(std::move(each->second));
            each = posted_messages_.erase(each);
        } else {
            ++each;
        }
    }
    for (auto each = sent_messages_.begin(); each != sent_messages_.end();) {
        const auto next = std::next(each);
        if (matches(*each)) extracted.splice(extracted.end(), sent_messages_, each);
        each = next;
    }
}

bool Thread::ProcessMessages(int milliseconds) {
    const bool forever = milliseconds == kForever;
    const std::uint64_t end = Time() + (forever ? 0 : milliseconds);
    std::uint64_t wait = forever ? kNoTimeLimit : milliseconds;
    for (;;) {
        bool has_message = true;
        const bool has_succeeded = CatchAndLogExceptions([&] {
            std::optional<QueuedMessage> next = WaitForNextMessage(wait);
            has_message = next.has_value();
            if (has_message) next->message.handler->OnMessage(&next->message);
        });
        if (!has_message) return !IsStopping();
        if (forever || !has_succeeded) continue;
        const std::uint64_t now = Time();
        if (now > end) return true;
        wait = end - now;
    }
}

std::optional<Thread::QueuedMessage> Thread::WaitForNextMessage(std::uint64_t max_wait_ms) {
    const std::uint64_t end = max_wait_ms == kNoTimeLimit ? kNoTimeLimit : Time() + max_wait_ms;
    for (bool has_served_sockets = false;; has_served_sockets = true) {
        std::uint64_t wait_time = 0;
        {
            const std::lock_guard lock(mutex_);
            if (state_ >= State::Stopping) return std::nullopt;
            if (!sent_messages_.empty()) {
                std::optional<QueuedMessage> next = std::move(sent_messages_.front());
                sent_messages_.pop_front();
                return next;
            }
            const std::uint64_t now = Time();
            const std::uint64_t due = posted_messages_.empty() ? kNoTimeLimit : posted_messages_.begin()->first.first;
            if (has_served_sockets && due <= now) {
                std::optional<QueuedMessage> next = std::move(posted_messages_.begin()->second);
                posted_messages_.erase(posted_messages_.begin());
                return next;
            }
            if (has_served_sockets && end <= now) return std::nullopt;
            const std::uint64_t until = std::min(due, end);
            if (until > now) wait_time = until == kNoTimeLimit ? kNoTimeLimit : until - now;
        }
        socket_server_->WaitForEvents(wait_time);
    }
}

bool Thread::HasWaitingCaller() {
    const std::lock_guard lock(mutex_);
    return !sent_messages_.empty() || state_ >= State::Stopping;
}

bool Thread::IsStopping() {
    const std::lock_guard lock(mutex_);
    return state_ >= State::Stopping;
}

void Thread::WakeAllThreads() {
    ThreadRegistry& all = GetThreadRegistry();
    const std::lock_guard lock(all.mutex);
    for (Thread* thread : all.threads) thread->socket_server_->WakeUp();
}

void Thread::SetExceptionLogHook(LogHook hook) { log_hook = hook ? hook : LogToStandardError; }

void Thread::Clear(MessageHandler* handler, std::optional<int> id) {
    std::list<QueuedMessage> cleared;
    ExtractMessages(handler, id, cleared);
}

}  // namespace talk_base
