#include "xmpp/xmpp_client.h"

#include <utility>

#include "xmpp/plain_sasl_handler.h"
#include "xmpp/xmpp_task.h"

namespace buzz {

// Connects the engine to the socket.
class XmppClient::Private final : public sigslot::has_slots<>, public XmppSessionHandler, public XmppOutputHandler {
public:
    explicit Private(XmppClient& client) : client_(client) {}
    // Disconnects the signals first, so that the destruction of the socket cannot call this object.
    ~Private() override { disconnect_all(); }

    void OnStateChange(XmppEngine::State state) override;
    void WriteOutput(const char* bytes, std::size_t length) override;
    void StartTls(const std::string& domain) override { can_write_ = socket && socket->StartTls(domain); }
    void CloseConnection() override {}  // Disconnect() or the socket's destructor ends the connection.

    void ConnectSocketSignals();
    void EnsureClosed();

    std::unique_ptr<XmppEngine> engine;
    std::unique_ptr<AsyncSocket> socket;

    talk_base::SocketAddress server;
    std::string app_name, app_version, platform;

private:
    void OnSocketConnected() { engine->Connect(); }
    void OnSocketRead();
    void OnSocketClosed() { engine->ConnectionClosed(socket->GetError()); }

    XmppClient& client_;
    // False if the login needs TLS but TLS could not be started. Nothing is sent then, because the password would not
    // be encrypted.
    bool can_write_ = true;
    bool is_closed_signalled_ = false;
};

void XmppClient::Private::ConnectSocketSignals() {
    socket->SignalConnected.connect(this, &Private::OnSocketConnected);
    socket->SignalRead.connect(this, &Private::OnSocketRead);
    socket->SignalClosed.connect(this, &Private::OnSocketClosed);
}

void XmppClient::Private::OnStateChange(XmppEngine::State state) {
    if (state == XmppEngine::STATE_CLOSED) {
        EnsureClosed();
    } else {
        client_.SignalClientState(state);
    }
    client_.Wake();
}

void XmppClient::Private::EnsureClosed() {
    if (!std::exchange(is_closed_signalled_, true)) client_.SignalClientState(XmppEngine::STATE_CLOSED);
}

void XmppClient::Private::WriteOutput(const char* bytes, std::size_t length) {
    if (!can_write_ || !socket) return;
    client_.SignalLogOutput(bytes, length);
    socket->Write(bytes, length);
}

// Reads only a limited amount of data for each event, so that time-outs and logouts are still handled when the server
// sends very much. The next event reads the rest. OpenSSL reports no event for data that it has already decrypted, so
// each read must be able to take a whole TLS record.
void XmppClient::Private::OnSocketRead() {
    constexpr int kMaxReadsPerEvent = 4;
    char bytes[16384];
    std::size_t length = 0;
    // The loop checks the socket before each read, because the handler of a stanza may disconnect and delete the
    // socket.
    for (int reads = 0; reads < kMaxReadsPerEvent && socket; ++reads) {
        if (!socket->Read(bytes, sizeof(bytes), &length) || length == 0) return;
        client_.SignalLogInput(bytes, length);
        engine->HandleInput(bytes, length);
    }
}

XmppClient::XmppClient(talk_base::TaskParent* parent) : Task(parent), d_(std::make_unique<Private>(*this)) {}

XmppClient::~XmppClient() = default;

XmppResult XmppClient::Connect(const XmppClientSettings& settings, const std::string& language,
                               std::unique_ptr<AsyncSocket> socket) {
    if (!socket) return RESULT_BAD_ARGUMENT;
    if (d_->socket) return RESULT_BAD_STATE;
    d_->socket = std::move(socket);
    d_->ConnectSocketSignals();

    const Jid user(settings.user, settings.host, {});
    d_->engine = XmppEngine::Create();
    d_->engine->SetSessionHandler(d_.get());
    d_->engine->SetOutputHandler(d_.get());
    d_->engine->SetRequestedResource(settings.resource);
    d_->engine->SetUseTls(settings.use_tls);
    d_->engine->SetTlsServer(settings.host, settings.server.HostnameOrIp());
    d_->engine->SetLanguage(language);
    d_->engine->SetUser(user);
    PlainLoginData login{
        user, settings.password, settings.app_version, settings.platform, settings.resource, settings.language};
    d_->engine->SetSaslHandler(std::make_unique<PlainSaslHandler>(std::move(login), settings.allow_unencrypted_login));

    d_->server = settings.server;
    d_->app_name = settings.app_name;
    d_->app_version = settings.app_version;
    d_->platform = settings.platform;
    return RESULT_OK;
}

XmppResult XmppClient::Disconnect() {
    if (!d_->socket) return RESULT_BAD_STATE;
    d_->engine->Disconnect();
    d_->socket->Close();
    d_->socket.reset();
    return RESULT_OK;
}

XmppEngine::Error XmppClient::GetError(int* subcode) const {
    if (d_->engine) return d_->engine->GetError(subcode);
    if (subcode) *subcode = 0;
    return XmppEngine::ERROR_NONE;
}

const XmlElement* XmppClient::GetStreamError() const { return d_->engine ? d_->engine->GetStreamError() : nullptr; }

Jid XmppClient::jid() const { return d_->engine ? d_->engine->FullJid() : Jid(); }

std::string XmppClient::NextId() { return d_->engine ? d_->engine->NextId() : std::string(); }

XmppResult XmppClient::SendStanza(const XmlElement& stanza) {
    return d_->engine ? d_->engine->SendStanza(stanza) : RESULT_BAD_STATE;
}

XmppResult XmppClient::AddXmppTask(XmppTask* task, XmppEngine::HandlerLevel level) {
    return d_->engine ? d_->engine->AddStanzaHandler(task, level) : RESULT_BAD_STATE;
}

XmppResult XmppClient::RemoveXmppTask(XmppTask* task) {
    return d_->engine ? d_->engine->RemoveStanzaHandler(task) : RESULT_BAD_STATE;
}

XmppEngine* XmppClient::engine() const { return d_->engine.get(); }

talk_base::Task* XmppClient::GetParent(int code) { return code == kTaskCode ? this : Task::GetParent(code); }

int XmppClient::ProcessStart() {
    if (!d_->socket) return STATE_DONE;
    // If the host name cannot be resolved, do not connect. ResolveIP() has then set the address to 0.0.0.0, which is
    // not the server's address.
    if (d_->server.ResolveIP(false, true) && d_->socket->Connect(d_->server)) return STATE_RESPONSE;
    d_->EnsureClosed();
    return STATE_ERROR;
}

int XmppClient::ProcessResponse() {
    return d_->engine && d_->engine->GetState() != XmppEngine::STATE_CLOSED ? STATE_BLOCKED : STATE_DONE;
}

XmppEngine::State XmppClient::GetState() const { return d_->engine ? d_->engine->GetState() : XmppEngine::STATE_NONE; }

const std::string& XmppClient::appName() const { return d_->app_name; }

const std::string& XmppClient::appVersion() const { return d_->app_version; }

XmppResult XmppClient::SendRaw(std::string_view text) {
    return d_->engine ? d_->engine->SendRaw(text) : RESULT_BAD_STATE;
}

const std::string& XmppClient::platform() const { return d_->platform; }

XmppResult XmppClient::SendStanzaError(const XmlElement& stanza, XmppStanzaError condition, std::string_view text) {
    return d_->engine ? d_->engine->SendStanzaError(stanza, condition, text) : RESULT_BAD_STATE;
}

}  // namespace buzz
