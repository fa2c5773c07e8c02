#pragma once

#include <array>
#include <memory>
#include <sstream>
#include <string>
#include <vector>

#include "talk/xmpp_stanza_parser.h"
#include "xmpp/xmpp_engine.h"

namespace buzz {

class SaslMechanism;
class XmppLoginTask;

// The implementation of XmppEngine, with additional functions for the login task. Owns the parser and the login task.
class XmppEngineImpl final : public XmppEngine {
public:
    XmppEngineImpl();
    ~XmppEngineImpl() override;

    XmppResult SetOutputHandler(XmppOutputHandler* handler) override;
    XmppResult SetSessionHandler(XmppSessionHandler* handler) override;
    XmppResult SetUser(const Jid& jid) override;
    XmppResult SetSaslHandler(std::unique_ptr<SaslHandler> handler) override;
    XmppResult SetUseTls(bool use_tls) override;
    XmppResult SetTlsServer(const std::string& host_name, const std::string& domain) override;
    XmppResult SetRequestedResource(const std::string& resource) override;
    void SetLanguage(const std::string& language) override { language_ = language; }

    const Jid& GetUser() const override { return user_; }
    const std::string& GetRequestedResource() const override { return requested_resource_; }
    bool GetUseTls() const override { return use_tls_; }
    State GetState() const override { return state_; }
    bool IsEncrypted() const override { return is_encrypted_; }
    Error GetError(int* subcode) const override;
    const XmlElement* GetStreamError() const override { return stream_error_.get(); }
    const Jid& FullJid() const override { return bound_jid_; }
    std::string NextId() override { return std::to_string(next_stanza_id_++); }

    XmppResult Connect() override;
    XmppResult HandleInput(const char* bytes, std::size_t length) override;
    XmppResult ConnectionClosed(int subcode) override;
    XmppResult Disconnect() override;

    XmppResult SendStanza(const XmlElement& stanza) override;
    XmppResult SendRaw(std::string_view text) override;
    XmppResult SendStanzaError(const XmlElement& stanza, XmppStanzaError condition, std::string_view text) override;

    XmppResult AddStanzaHandler(XmppStanzaHandler* handler, HandlerLevel level) override;
    XmppResult RemoveStanzaHandler(XmppStanzaHandler* handler) override;

    // These functions are for the login task.
    void RequestParserReset() { is_parser_reset_requested_ = true; }
    void StartTls(const std::string& domain);
    void InternalSendStart(const std::string& domain);
    void InternalSendStanza(const XmlElement& stanza);
    std::string ChooseBestSaslMechanism(const std::vector<std::string>& offered, bool encrypted);
    std::unique_ptr<SaslMechanism> GetSaslMechanism(std::string_view name);
    void SignalBound(const Jid& jid);
    void SignalError(Error error, int subcode);

private:
    class StanzaParseHandler final : public XmppStanzaParseHandler {
    public:
        explicit StanzaParseHandler(XmppEngineImpl& engine) : engine_(engine) {}
        void OnStreamStart(const XmlElement& header) override { engine_.IncomingStreamStart(header); }
        void OnStanza(const XmlElement& stanza) override { engine_.IncomingStanza(stanza); }
        void OnStanzaSkipped(const char* reason) override;
        void OnStreamEnd() override { engine_.IncomingStreamEnd(ERROR_STREAM_CLOSED); }
        void OnXmlError() override { engine_.IncomingStreamEnd(ERROR_MALFORMED_XML); }

    private:
        XmppEngineImpl& engine_;
    };

    // Encloses every operation that may write output or change the state. Operations may be nested. The output is
    // written at the end of the outermost operation, or earlier if a nested operation closes the stream. Then the
    // outermost operation reports the new state. The handler of the new state may throw an exception or delete the
    // engine.
    class EnterExit {
    public:
        explicit EnterExit(XmppEngineImpl& engine) : engine_(engine), initial_state_(engine.state_) {
            ++engine.operation_depth_;
        }
        ~EnterExit() noexcept(false);
        EnterExit(const EnterExit&) = delete;

    private:
        XmppEngineImpl& engine_;
        const State initial_state_;
    };

    template <class T>
    XmppResult SetBeforeConnect(T& setting, T value);
    void FlushOutput(bool is_closing);
    bool ShouldIgnoreInput() const { return error_ != ERROR_NONE || is_parser_reset_requested_; }
    void ContinueLogin(const XmlElement* element, bool is_stream_start);
    void IncomingStreamStart(const XmlElement& header);
    void IncomingStanza(const XmlElement& stanza);
    void IncomingStreamEnd(Error error);
    bool PassStanzaToHandlers(const XmlElement& stanza, HandlerLevel level);

    StanzaParseHandler parse_handler_{*this};
    XmppStanzaParser parser_{parse_handler_};
    int operation_depth_ = 0;

    Jid user_;
    std::string requested_resource_;
    bool use_tls_ = true;
    std::string stream_header_host_;
    std::string certificate_domain_;
    std::string language_;
    std::unique_ptr<SaslHandler> sasl_handler_;
    XmppOutputHandler* output_handler_ = nullptr;
    XmppSessionHandler* session_handler_ = nullptr;

    std::unique_ptr<XmppLoginTask> login_task_;  // null after the login
    State state_ = STATE_START;
    Error error_ = ERROR_NONE;
    int error_subcode_ = 0;
    std::unique_ptr<XmlElement> stream_error_;
    bool is_encrypted_ = false;
    bool is_parser_reset_requested_ = false;
    Jid bound_jid_;
    int next_stanza_id_ = 0;

    // Handlers by level. A handler that is removed during an operation is replaced by null.
    std::array<std::vector<XmppStanzaHandler*>, HL_LAST + 1> handlers_;
    std::ostringstream output_;
};

}  // namespace buzz
