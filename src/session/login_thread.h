#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <future>
#include <memory>
#include <mutex>
#include <string>

#include "platform/threads/main_thread_link.h"
#include "session/login_end.h"
#include "talk/physical_socket_server.h"
#include "talk/status.h"
#include "talk/thread.h"
#include "xmpp/xmpp_client_settings.h"
#include "xmpp/xmpp_pump.h"

// Hears how a login goes, on the main thread except in InitListeners.
class LoginListener {
public:
    // The stream is opening, on the XMPP thread: whoever wants to hear the server's pushes starts listening now.
    virtual void InitListeners() = 0;

    virtual void OnLoginProgress() = 0;  // connecting, then logging in
    virtual void OnLoginOpen() = 0;
    virtual void OnLoginTimeout(const std::string& task) = 0;  // its class; "" for none. The end follows
    virtual void OnLoginEnd(const LoginEnd& end) = 0;          // once

protected:
    ~LoginListener() = default;
};

// One login, from its first connection to its end: its thread, its connection and all tasks on it, and the time-outs
// that guard it. The session makes one for each login, on the main thread, and tells it there what to do. When it goes,
// so does everything that it still had to say.
class LoginThread final : public talk_base::MessageHandler, public sigslot::has_slots<> {
public:
    using State = buzz::XmppEngine::State;

    // The listener outlives it.
    LoginThread(const buzz::XmppClientSettings& settings, LoginListener& listener);
    ~LoginThread() override { Stop(); }

    // Ends everything on the XMPP thread, once the thread has finished the work that it is at.
    void Stop();

    void Connect();
    // The future is ready when the server has heard the last requests, or does not seem to.
    std::future<void> Disconnect();
    // Runs the job on the XMPP thread, after those before it. False unless the stream is open: the job is dropped, as
    // are those that still wait when it ends.
    bool Run(std::function<void()> job);
    void SendPresence();

    // Any thread. From the end of the stream until the listener hears of it, the state is START again: nothing can be
    // sent any more, and it is too early for a new login.
    State GetState() const { return state_; }
    buzz::Jid GetMyJid() const;  // empty until the stream is open

private:
    // All of this belongs to the XMPP thread.
    void OnMessage(talk_base::Message* message) override;
    void After(std::uint64_t milliseconds, std::function<void()> work);
    void Poll();
    void ConnectToNextServer();
    void OnSocketClosed(int error);
    void OnStateChange(State state);
    void OnOpening();
    void OnOpen();
    void OnPingFailed() { OnPingmeBackFailed(nullptr); }
    void OnPingmeBackFailed(buzz::XmppTask* task);
    void Close();
    void TellEnd(const LoginEnd& end);
    void FillTaskSession();
    talk_base::DNSCache Server() const { return {settings_.server.hostname(), settings_.server.ipaddr()}; }

    LoginListener& listener_;
    const quobi::MainThreadLink main_thread_;

    std::atomic<State> state_ = buzz::XmppEngine::STATE_START;  // from the first moment, so that nobody logs in twice
    mutable std::mutex jid_mutex_;  // guards the address in status_, which only the XMPP thread changes
    buzz::Status status_;

    // The XMPP thread's.
    buzz::XmppClientSettings settings_;  // with the server's address that is in use
    bool closed_ = false;                // what comes now is for nobody

    talk_base::PhysicalSocketServer sockets_;
    std::unique_ptr<XmppPump> pump_ = std::make_unique<XmppPump>();
    talk_base::Thread thread_{&sockets_};
};
