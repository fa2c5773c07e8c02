#include "session/login_thread.h"

#include <typeinfo>
#include <utility>

#include "platform/deployment_config.h"
#include "platform/log.h"
#include "protocol/login_context.h"
#include "session/ping_tasks.h"
#include "xmpp/presence_out_task.h"
#include "xmpp/xmpp_socket.h"

namespace {

constexpr std::uint64_t kPollMilliseconds = 5000;
constexpr std::uint64_t kConnectTimeoutMilliseconds = 15000;
// If the socket receives at least this number of bytes at once, they count as a part of a large message. Even a slow
// connection delivers large messages in parts of this size, and most other messages are smaller.
constexpr std::size_t kMinPartOfLargeMessage = 500;
// If at least this number of such bytes arrives between two polls, a large message is still arriving. Even a slow
// mobile connection receives 1,500 bytes per second, which makes 7,500 bytes between two polls.
constexpr std::size_t kMinLargeMessageBytesPerPoll = 5000;

using Job = std::function<void()>;
using JobData = talk_base::TypedMessageData<Job>;

}  // namespace

LoginThread::LoginThread(const buzz::XmppClientSettings& settings, std::uint64_t login_timeout_ms,
                         LoginListener& listener)
    : listener_(listener), login_timeout_ms_(login_timeout_ms), settings_(settings) {
    pump_->client()->SignalClientState.connect(this, &LoginThread::OnStateChange);
    socket_server_.SignalDataReceived.connect(this, &LoginThread::OnDataReceived);
    FillLoginContext();
    thread_.Start();
}

void LoginThread::Stop() {
    thread_.Send(this);
    thread_.Stop();
    buzz::login_context() = {};
}

void LoginThread::FillLoginContext() {
    const auto domain = [](const char* name) { return buzz::Jid(quobi::deploymentConfig().text("domains", name)); };
    buzz::login_context() = {
        .client = pump_->client(),
        .on_request_timeout = [this](buzz::XmppTask* request) { OnPingmeBackFailed(request); },
        .game_domains = {buzz::Jid(settings_.game_server), domain("tables"), domain("accounts"), domain("web")},
        .login_domains = {domain("default"), domain("guest"), domain("google")}};
}

void LoginThread::Connect() {
    RunJobAfter(0, [this] { PollTasks(); });
    RunJobAfter(0, [this] { ConnectToNextServer(); });
}

std::future<void> LoginThread::Disconnect() {
    const auto done = std::make_shared<std::promise<void>>();
    RunJobAfter(0, [this, done] {
        pump_->RunTasks();  // Sends the requests that were started before, such as leaving a table.
        // RunTasks() may also have ended the login and deleted the client.
        if (!std::exchange(has_login_ended_, true)) {
            state_ = buzz::XmppEngine::STATE_START;
            // DoDisconnect() waits for the server. So it must come before NotifyLoggedOut(), which makes the main
            // thread stop this thread.
            pump_->DoDisconnect();
            NotifyLoggedOut({});
        }
        done->set_value();
    });
    return done->get_future();
}

bool LoginThread::RunJobIfLoggedIn(Job job) {
    if (state_ != buzz::XmppEngine::STATE_OPEN) return false;
    if (job) RunJobAfter(0, std::move(job));
    return true;
}

void LoginThread::SendPresence() {
    RunJobIfLoggedIn([this] {
        auto* presence = new buzz::PresenceOutTask(pump_->client());
        presence->Send(presence_);
        presence->Start();
    });
}

buzz::Jid LoginThread::GetMyJid() const {
    const std::lock_guard lock(jid_mutex_);
    return presence_.jid;
}

void LoginThread::RunJobAfter(std::uint64_t milliseconds, Job job) {
    thread_.PostDelayed(milliseconds, this, 0, std::make_unique<JobData>(std::move(job)));
}

// Runs a posted job. Drops the job if the login has ended, because the login's tasks may have been deleted.
//
// Stop() sends a message without a job. This function then deletes the connection, because that must happen on the XMPP
// thread.
void LoginThread::OnMessage(talk_base::Message* message) {
    if (!message->data) {
        has_login_ended_ = true;
        pump_.reset();
    } else if (!has_login_ended_) {
        message->Value<Job>()();
    }
}

// On a slow connection, a large message can take minutes, and all replies wait behind it. So all tasks get their full
// time again if enough bytes of such a message have arrived since the last poll.
void LoginThread::PollTasks() {
    if (std::exchange(large_message_bytes_, 0) >= kMinLargeMessageBytesPerPoll) {
        pump_->RestartTimeouts();
    } else {
        pump_->PollTasks();
    }
    RunJobAfter(kPollMilliseconds, [this] { PollTasks(); });
}

// Counts the bytes at the socket, because TLS passes them on only in blocks of up to 16 KB.
void LoginThread::OnDataReceived(std::size_t length) {
    if (length >= kMinPartOfLargeMessage) large_message_bytes_ += length;
}

void LoginThread::ConnectToNextServer() {
    const auto known = talk_base::SocketAddress::next(settings_.server.hostname());
    settings_.server.SetIP(known ? known->address : talk_base::IPAddress());
    // Resolves the host name if no address is known. This may take longer than the time-out of the connection, which
    // starts afterwards. The system's resolver gives up after about half a minute.
    auto socket = std::make_unique<XmppSocket>(settings_);
    if (settings_.server.ip_address().empty()) return Close();  // XmppClient would resolve the host name again.
    OnStateChange(buzz::XmppEngine::STATE_START);
    quobi::Log::getInstance()->writeLog(quobi::Log::Debug, "JABBER", "jabber %s resolved to %s\n",
                                        CurrentServer().host.c_str(), CurrentServer().address.ToString().c_str());
    socket->SignalCloseEvent.connect(this, &LoginThread::OnSocketClosed);
    pump_->DoLogin(settings_, std::move(socket));
}

// If the stream is not open yet, a refused or closed connection counts as a time-out.
void LoginThread::OnSocketClosed(int) {
    if (state_ != buzz::XmppEngine::STATE_OPEN) return OnPingmeBackFailed(nullptr);
    pump_->client()->engine()->ConnectionClosed(0);
}

void LoginThread::OnStateChange(State state) {
    if (has_login_ended_) {
        quobi::Log::getInstance()->writeLog(quobi::Log::Debug, "JABBER",
                                            "OnStateChange Returning As MainThread is cleaning up");
        return;
    }
    switch (state) {
        case buzz::XmppEngine::STATE_START:
            state_ = state;
            quobi::Log::getInstance()->writeLog(quobi::Log::Debug, "Jabber", "Connecting...");
            RunJobAfter(kConnectTimeoutMilliseconds, [this] {
                if (state_ == buzz::XmppEngine::STATE_START) OnPingmeBackFailed(nullptr);
            });
            main_thread_.post([this] { listener_.OnLoginProgress(); });
            break;
        case buzz::XmppEngine::STATE_OPENING:
            state_ = state;
            OnStreamOpening();
            break;
        case buzz::XmppEngine::STATE_OPEN:
            OnStreamOpened();
            break;
        case buzz::XmppEngine::STATE_CLOSED:
            Close();
            break;
        case buzz::XmppEngine::STATE_NONE:
            break;
    }
}

void LoginThread::OnStreamOpening() {
    quobi::Log::getInstance()->writeLog(quobi::Log::Debug, "Jabber", "Logging in...");
    listener_.InitListeners();
    RunJobAfter(login_timeout_ms_, [this] {
        if (state_ == buzz::XmppEngine::STATE_OPENING) OnPingmeBackFailed(nullptr);
    });
    main_thread_.post([this] { listener_.OnLoginProgress(); });
}

void LoginThread::OnStreamOpened() {
    {
        const buzz::Jid assigned_jid = pump_->client()->jid();
        const std::lock_guard lock(jid_mutex_);
        presence_ = {.jid = assigned_jid.IsValid() ? assigned_jid : pump_->client()->engine()->GetUser(),
                     .is_available = true,
                     .show = buzz::Status::SHOW_ONLINE,
                     .status = "Available",
                     .are_capabilities_known = true,
                     .version = "1.0.0.67"};
    }
    // Set after the JID, so that other threads find the JID as soon as they see this state.
    state_ = buzz::XmppEngine::STATE_OPEN;
    talk_base::SocketAddress::UseCachedHostNext(CurrentServer());
    SendPresence();
    auto* ping = new buzz::PeriodicPingOutTask(pump_->client());
    ping->SignalPingFailed.connect(this, &LoginThread::OnPingFailed);
    ping->Start();
    quobi::Log::getInstance()->writeLog(quobi::Log::Debug, "Jabber", "Logged In...");
    main_thread_.post([this] { listener_.OnLoginSucceeded(); });
}

void LoginThread::OnPingmeBackFailed(buzz::XmppTask* task) {
    if (has_login_ended_) return;
    main_thread_.post(
        [this, name = std::string(task ? typeid(*task).name() : "")] { listener_.OnServerTimeout(name); });
    Close();
    // The connection may still work. Close it in the engine, so that the engine ignores all further data.
    if (buzz::XmppEngine* const engine = pump_->client()->engine()) engine->ConnectionClosed(0);
}

void LoginThread::Close() {
    if (std::exchange(has_login_ended_, true)) return;
    LogoutReason reason;
    reason.error = pump_->client()->GetError(&reason.subcode);
    const State last_state = state_.exchange(buzz::XmppEngine::STATE_START);
    const bool was_open = last_state == buzz::XmppEngine::STATE_OPEN;
    reason.was_logging_in = last_state == buzz::XmppEngine::STATE_OPENING;
    if (ShouldTryOtherServer(reason.error, was_open)) {
        talk_base::SocketAddress::RemoveCachedHost(CurrentServer());
        // A numeric host has only one address, which is not in the address cache. If the stream was never open, this
        // address does not work, so no server is left.
        const bool is_last_address =
            settings_.server.IsHostNumeric() ? !was_open : talk_base::SocketAddress::CacheSize() == 0;
        reason.has_no_server_left = is_last_address && !MustChangeTlsMode(reason.error);
    }
    NotifyLoggedOut(reason);
}

void LoginThread::NotifyLoggedOut(const LogoutReason& reason) {
    quobi::Log::getInstance()->writeLog(quobi::Log::Debug, "Jabber", "Logged Out...  %s",
                                        GetErrorStr(reason.error, pump_->client()->GetStreamError()).c_str());
    main_thread_.post([this, reason] {
        state_ = buzz::XmppEngine::STATE_CLOSED;
        listener_.OnLoggedOut(reason);
    });
}
