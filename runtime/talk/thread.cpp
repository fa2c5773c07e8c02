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

constexpr std::uint64_t kEndless = PhysicalSocketServer::kForever;

thread_local Thread* current_thread = nullptr;

struct Registry {
    std::mutex mutex;
    std::vector<Thread*> threads;
};

// Never destroyed, because message handlers that exist until the process ends still use it.
Registry& AllThreads() {
    static Registry& registry = *new Registry;
    return registry;
}

void LogToStandardError(int, const char* tag, const char* text) { std::fprintf(stderr, "%s:%s\n", tag, text); }

std::atomic<Thread::LogHook> log_hook = LogToStandardError;

void LogException(const std::string& text) { log_hook.load()(1, "Thread::ProcessMessages", text.c_str()); }

// Returns false if `work` has thrown an exception.
template <class Work>
bool Guarded(Work work) {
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

MessageHandler::~MessageHandler() { Thread::ForgetHandler(this); }

Thread::Thread(PhysicalSocketServer* server) : server_(server) {
    if (!server_) {
        own_server_ = std::make_unique<PhysicalSocketServer>();
        server_ = own_server_.get();
    }
    Registry& all = AllThreads();
    const std::lock_guard lock(all.mutex);
    all.threads.push_back(this);
}

Thread::~Thread() {
    Stop();
    Registry& all = AllThreads();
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

void Thread::Adopt() {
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
    server_->WakeUp();
    if (thread_.joinable()) thread_.join();
    if (current_thread == this) current_thread = nullptr;

    std::map<Key, Waiting> posted;
    std::list<Waiting> sent;
    const std::lock_guard lock(mutex_);
    state_ = State::Stopped;
    posted.swap(queue_);
    sent.swap(sent_);
}

void Thread::Post(MessageHandler* handler, int id, std::unique_ptr<MessageData> data) {
    PostDelayed(0, handler, id, std::move(data));
}

void Thread::PostDelayed(std::uint64_t milliseconds, MessageHandler* handler, int id,
                         std::unique_ptr<MessageData> data) {
    {
        const std::lock_guard lock(mutex_);
        if (state_ == State::Stopped) return;
        queue_.emplace(Key(Time() + milliseconds, ++posted_), Waiting{nullptr, {handler, id, std::move(data)}});
    }
    if (current_thread != this) server_->WakeUp();
}

void Thread::Send(MessageHandler* handler, int id, std::unique_ptr<MessageData> data) {
    Message message{handler, id, std::move(data)};
    if (current_thread != this) {
        std::future<void> done;
        {
            const std::lock_guard lock(mutex_);
            if (state_ == State::Running || state_ == State::Stopping) {
                auto sender = std::make_unique<Sender>();
                done = sender->Done();
                sent_.push_back({std::move(sender), std::move(message)});
            }
        }
        if (done.valid()) {
            server_->WakeUp();
            done.wait();
            return;
        }
    }
    Guarded([&] { handler->OnMessage(&message); });
}

void Thread::Clear(MessageHandler* handler, std::optional<int> id) {
    std::list<Waiting> cleared;
    Take(handler, id, cleared);
}

void Thread::ForgetHandler(MessageHandler* handler) {
    std::list<Waiting> cleared;
    Registry& all = AllThreads();
    const std::lock_guard lock(all.mutex);
    for (Thread* thread : all.threads) thread->Take(handler, std::nullopt, cleared);
}

void Thread::Take(MessageHandler* handler, std::optional<int> id, std::list<Waiting>& taken) {
    const auto matches = [&](const Waiting& waiting) {
        return waiting.message.handler == handler && (!id || waiting.message.id == *id);
    };
    const std::lock_guard lock(mutex_);
    for (auto each = queue_.begin(); each != queue_.end();) {
        if (matches(each->second)) {
            taken.push_back(std::move(each->second));
            each = queue_.erase(each);
        } else {
            ++each;
        }
    }
    for (auto each = sent_.begin(); each != sent_.end();) {
        const auto next = std::next(each);
        if (matches(*each)) taken.splice(taken.end(), sent_, each);
        each = next;
    }
}

bool Thread::ProcessMessages(int milliseconds) {
    const bool forever = milliseconds == kForever;
    const std::uint64_t end = Time() + (forever ? 0 : milliseconds);
    std::uint64_t wait = forever ? kEndless : milliseconds;
    for (;;) {
        bool any = true;
        const bool sound = Guarded([&] {
            std::optional<Waiting> next = Next(wait);
            any = next.has_value();
            if (any) next->message.handler->OnMessage(&next->message);
        });
        if (!any) return !IsStopping();
        if (forever || !sound) continue;
        const std::uint64_t now = Time();
        if (now > end) return true;
        wait = end - now;
    }
}

std::optional<Thread::Waiting> Thread::Next(std::uint64_t wait) {
    const std::uint64_t end = wait == kEndless ? kEndless : Time() + wait;
    for (bool served = false;; served = true) {
        std::uint64_t idle = 0;
        {
            const std::lock_guard lock(mutex_);
            if (state_ >= State::Stopping) return std::nullopt;
            if (!sent_.empty()) {
                std::optional<Waiting> next = std::move(sent_.front());
                sent_.pop_front();
                return next;
            }
            const std::uint64_t now = Time();
            const std::uint64_t due = queue_.empty() ? kEndless : queue_.begin()->first.first;
            if (served && due <= now) {
                std::optional<Waiting> next = std::move(queue_.begin()->second);
                queue_.erase(queue_.begin());
                return next;
            }
            if (served && end <= now) return std::nullopt;
            const std::uint64_t until = std::min(due, end);
            if (until > now) idle = until == kEndless ? kEndless : until - now;
        }
        server_->Wait(idle);
    }
}

bool Thread::IsAwaited() {
    const std::lock_guard lock(mutex_);
    return !sent_.empty() || state_ >= State::Stopping;
}

bool Thread::IsStopping() {
    const std::lock_guard lock(mutex_);
    return state_ >= State::Stopping;
}

void Thread::WakeAll() {
    Registry& all = AllThreads();
    const std::lock_guard lock(all.mutex);
    for (Thread* thread : all.threads) thread->server_->WakeUp();
}

void Thread::SetLogHook(LogHook hook) { log_hook = hook ? hook : LogToStandardError; }

}  // namespace talk_base
