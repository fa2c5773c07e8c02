#include "session/login_thread.h"

#include <typeinfo>
#include <utility>

#include "platform/deployment.h"
#include "platform/log.h"
#include "protocol/task_session.h"
#include "session/ping_tasks.h"
#include "xmpp/presence_out_task.h"
#include "xmpp/xmpp_socket.h"

namespace {

constexpr std::uint64_t kPollPeriod = 5000;
constexpr std::uint64_t kConnectTimeout = 15000;
constexpr std::uint64_t kLoginTimeout = 30000;

using Work = std::function<void()>;
using WorkData = talk_base::TypedMessageData<Work>;

}  // namespace

LoginThread::LoginThread(const buzz::XmppClientSettings& settings, LoginListener& listener)
    : listener_(listener), settings_(settings) {
    pump_->client()->SignalClientState.connect(this, &LoginThread::OnStateChange);
    FillTaskSession();
    thread_.Start();
}

void LoginThread::Stop() {
    thread_.Send(this);
    thread_.Stop();
    buzz::task_session() = {};
}

void LoginThread::FillTaskSession() {
    const auto domain = [](const char* name) { return buzz::Jid(quobi::deployment().text("domains", name)); };
    buzz::task_session() = {.client = pump_->client(),
                            .timeout = [this](buzz::XmppTask* request) { OnPingmeBackFailed(request); },
                            .game_domains = {buzz::Jid(settings_.game_server), domain("accounts"), domain("web")},
                            .login_domains = {domain("default"), domain("guest"), domain("google")}};
}

void LoginThread::Connect() {
    After(0, [this] { Poll(); });
    After(0, [this] { ConnectToNextServer(); });
}

std::future<void> LoginThread::Disconnect() {
    const auto done = std::make_shared<std::promise<void>>();
    After(0, [this, done] {
        pump_->RunTasks();  // Sends the requests that were started before, such as leaving a table.
        // RunTasks() may also have ended the login and deleted the client.
        if (!std::exchange(closed_, true)) {
            state_ = buzz::XmppEngine::STATE_START;
            // DoDisconnect() waits for the server. So it must come before NotifyLoggedOut(), which makes the main
            // thread stop this thread.
            pump_->DoDisconnect();
            TellEnd({});
        }
        done->set_value();
    });
    return done->get_future();
}

bool LoginThread::Run(Work job) {
    if (state_ != buzz::XmppEngine::STATE_OPEN) return false;
    if (job) After(0, std::move(job));
    return true;
}

void LoginThread::SendPresence() {
    Run([this] {
        auto* presence = new buzz::PresenceOutTask(pump_->client());
        presence->Send(status_);
        presence->Start();
    });
}

buzz::Jid LoginThread::GetMyJid() const {
    const std::lock_guard lock(jid_mutex_);
    return status_.jid;
}

void LoginThread::After(std::uint64_t milliseconds, Work work) {
    thread_.PostDelayed(milliseconds, this, 0, std::make_unique<WorkData>(std::move(work)));
}

// Runs a posted job. Drops jobs that arrive after the end of the login, because the login's tasks have been deleted.
//
// Stop() sends a message without a job. This function then deletes the connection, because that must happen on the XMPP
// thread.
void LoginThread::OnMessage(talk_base::Message* message) {
    if (!message->data) {
        closed_ = true;
        pump_.reset();
    } else if (!closed_) {
        message->Value<Work>()();
    }
}

void LoginThread::Poll() {
    pump_->PollTasks();
    After(kPollPeriod, [this] { Poll(); });
}

void LoginThread::ConnectToNextServer() {
    OnStateChange(buzz::XmppEngine::STATE_START);
    const auto known = talk_base::SocketAddress::next(settings_.server.hostname());
    settings_.server.SetIP(known ? known->address : talk_base::IPAddress());
    auto socket = std::make_unique<XmppSocket>(settings_);  // Resolves the host name if no address is known.
    quobi::Log::getInstance()->writeLog(quobi::Log::Debug, "JABBER", "jabber %s resolved to %s\n",
                                        Server().host.c_str(), Server().address.ToString().c_str());
    socket->SignalCloseEvent.connect(this, &LoginThread::OnSocketClosed);
    pump_->DoLogin(settings_, std::move(socket));
}

// If the stream is not open yet, a refused or closed connection counts as a time-out.
void LoginThread::OnSocketClosed(int) {
    if (state_ != buzz::XmppEngine::STATE_OPEN) return OnPingmeBackFailed(nullptr);
    pump_->client()->engine()->ConnectionClosed(0);
}

void LoginThread::OnStateChange(State state) {
    if (closed_) {
        quobi::Log::getInstance()->writeLog(quobi::Log::Debug, "JABBER",
                                            "OnStateChange Returning As MainThread is cleaning up");
        return;
    }
    switch (state) {
        case buzz::XmppEngine::STATE_START:
            state_ = state;
            quobi::Log::getInstance()->writeLog(quobi::Log::Debug, "Jabber", "Connecting...");
            After(kConnectTimeout, [this] {
                if (state_ == buzz::XmppEngine::STATE_START) OnPingmeBackFailed(nullptr);
            });
            main_thread_.post([this] { listener_.OnLoginProgress(); });
            break;
        case buzz::XmppEngine::STATE_OPENING:
            state_ = state;
            OnOpening();
            break;
        case buzz::XmppEngine::STATE_OPEN:
            OnOpen();
            break;
        case buzz::XmppEngine::STATE_CLOSED:
            Close();
            break;
        case buzz::XmppEngine::STATE_NONE:
            break;
    }
}

void LoginThread::OnOpening() {
    quobi::Log::getInstance()->writeLog(quobi::Log::Debug, "Jabber", "Logging in...");
    auto* ping = new buzz::PeriodicPingOutTask(pump_->client());
    ping->SignalPingFailed.connect(this, &LoginThread::OnPingFailed);
    ping->Start();
    listener_.InitListeners();
    After(kLoginTimeout, [this] {
        if (state_ == buzz::XmppEngine::STATE_OPENING) OnPingmeBackFailed(nullptr);
    });
    main_thread_.post([this] { listener_.OnLoginProgress(); });
}

void LoginThread::OnOpen() {
    {
        const std::lock_guard lock(jid_mutex_);
        status_ = {.jid = pump_->client()->jid(),
                   .available = true,
                   .show = buzz::Status::SHOW_ONLINE,
                   .status = "Available",
                   .knows_capabilities = true,
                   .version = "1.0.0.67"};
    }
    // Set after the JID, so that other threads find the JID as soon as they see this state.
    state_ = buzz::XmppEngine::STATE_OPEN;
    talk_base::SocketAddress::PreferCachedHost(Server());
    SendPresence();
    quobi::Log::getInstance()->writeLog(quobi::Log::Debug, "Jabber", "Logged In...");
    main_thread_.post([this] { listener_.OnLoginOpen(); });
}

void LoginThread::OnPingmeBackFailed(buzz::XmppTask* task) {
    if (closed_) return;
    main_thread_.post([this, name = std::string(task ? typeid(*task).name() : "")] { listener_.OnLoginTimeout(name); });
    Close();
    // The connection may still work. Close it in the engine, so that the engine ignores all further data.
    if (buzz::XmppEngine* const engine = pump_->client()->engine()) engine->ConnectionClosed(0);
}

void LoginThread::Close() {
    if (std::exchange(closed_, true)) return;
    LoginEnd end;
    end.error = pump_->client()->GetError(&end.subcode);
    const bool was_open = state_.exchange(buzz::XmppEngine::STATE_START) == buzz::XmppEngine::STATE_OPEN;
    if (SpeaksAgainstServer(end.error, was_open)) {
        talk_base::SocketAddress::RemoveCachedHost(Server());
        // A numeric host has only one address, which is not in the address cache. If the stream was never open, this
        // address does not work, so no server is left.
        end.are_servers_gone = settings_.server.IsLiteral() ? !was_open : talk_base::SocketAddress::CacheSize() == 0;
    }
    TellEnd(end);
}

void LoginThread::TellEnd(const LoginEnd& end) {
    quobi::Log::getInstance()->writeLog(quobi::Log::Debug, "Jabber", "Logged Out...  %s",
                                        GetErrorStr(end.error, pump_->client()->GetStreamError()).c_str());
    main_thread_.post([this, end] {
        state_ = buzz::XmppEngine::STATE_CLOSED;
        listener_.OnLoginEnd(end);
    });
}
