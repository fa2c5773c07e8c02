#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <future>
#include <memory>
#include <mutex>
#include <string>

#include "platform/threads/main_thread_dispatcher.h"
#include "session/logout_reason.h"
#include "talk/physical_socket_server.h"
#include "talk/status.h"
#include "talk/thread.h"
#include "xmpp/xmpp_client_settings.h"
#include "xmpp/xmpp_pump.h"

// Receives the events of a login. All functions are called on the main thread, except InitListeners().
class LoginListener {
public:
    // Called on the XMPP thread when the stream is opening. Starts the tasks that listen for the server's pushes.
    virtual void InitListeners() = 0;

    virtual void OnLoginProgress() = 0;  // called when connecting, and again when logging in
    virtual void OnLoginSucceeded() = 0;
    // Called when the server has refused the connection or has not replied in time. The argument is the class of the
    // unanswered request, or "" if this was the connection attempt, the login or a ping. OnLoggedOut() follows.
    virtual void OnServerTimeout(const std::string& unanswered_request_class) = 0;
    virtual void OnLoggedOut(const LogoutReason& reason) = 0;  // called at most once for each login

protected:
    ~LoginListener() = default;
};

// Runs one login, from connecting to logging out. Owns the thread, the connection, its tasks and its time-outs. The
// session creates a new object for each login, and destroys it on the main thread. Events that are still waiting for
// the main thread are dropped when the object is destroyed.
class LoginThread final : public talk_base::MessageHandler, public sigslot::has_slots<> {
public:
    using State = buzz::XmppEngine::State;

    // `login_timeout_ms` limits the time from the connection until the server accepts the login. The listener must
    // outlive this object.
    LoginThread(const buzz::XmppClientSettings& settings, std::uint64_t login_timeout_ms, LoginListener& listener);
    ~LoginThread() override { Stop(); }

    // Waits until the XMPP thread has finished its current job. Then closes the connection and stops the thread.
    void Stop();

    void Connect();
    // Ends the login. The future is ready when the server has received the last requests, or after a time limit.
    std::future<void> Disconnect();
    // Runs the job on the XMPP thread, after the jobs of earlier calls. Returns false and drops the job if the stream
    // is not open. Jobs that are still waiting when the login ends are dropped too.
    bool RunJobIfLoggedIn(std::function<void()> job);
    void SendPresence();

    // May be called on any thread. After the stream has ended, the state is STATE_START until OnLoggedOut() is called.
    // During this time nothing can be sent, and no new login can begin.
    State GetState() const { return state_; }
    // Returns the JID that the server has assigned. If the server has assigned none, returns the address of the login,
    // which has no resource. Returns an empty JID until the stream is open.
    buzz::Jid GetMyJid() const;

private:
    // These functions run on the XMPP thread, except FillLoginContext(), which the constructor calls. RunJobAfter() may
    // be called on any thread.
    void OnMessage(talk_base::Message* message) override;
    void RunJobAfter(std::uint64_t milliseconds, std::function<void()> job);
    void PollTasks();
    void OnDataReceived(std::size_t length);
    void ConnectToNextServer();
    void OnSocketClosed(int error);
    void OnStateChange(State state);
    void OnStreamOpening();
    void OnStreamOpened();
    void OnPingFailed() { OnPingmeBackFailed(nullptr); }
    void OnPingmeBackFailed(buzz::XmppTask* task);
    void Close();
    void NotifyLoggedOut(const LogoutReason& reason);
    void FillLoginContext();
    talk_base::DNSCache CurrentServer() const { return {settings_.server.hostname(), settings_.server.ip_address()}; }

    LoginListener& listener_;
    const quobi::MainThreadDispatcher main_thread_;
    const std::uint64_t login_timeout_ms_;

    // Starts as STATE_START, because STATE_NONE means that no login is running.
    std::atomic<State> state_ = buzz::XmppEngine::STATE_START;
    mutable std::mutex jid_mutex_;  // guards presence_.jid, which only the XMPP thread changes
    buzz::Status presence_;

    // After the construction, only the XMPP thread uses the following members, except `thread_` and `socket_server_`.
    buzz::XmppClientSettings settings_;    // a copy, with the server address that is in use
    bool has_login_ended_ = false;         // After the end of the login, all further events are ignored.
    std::size_t large_message_bytes_ = 0;  // received since the last poll

    talk_base::PhysicalSocketServer socket_server_;
    std::unique_ptr<XmppPump> pump_ = std::make_unique<XmppPump>();
    talk_base::Thread thread_{&socket_server_};
};
