/*
 * Drives one connection from STATE_START to STATE_CLOSED. Calls that send data or change the state
 * hold an EnterExit object. Output collects in output_ meanwhile, and the end of the outermost
 * call writes it and reports a changed state. Parsed input arrives at the Incoming functions.
 * While login_task_ exists, it receives the stream header and the stanzas; once it is gone,
 * stanzas go to the registered handlers.
 */
#include "xmpp/xmpp_engine_impl.h"

#include <algorithm>
#include <utility>

#include "platform/log.h"
#include "talk/xml_printer.h"
#include "xmpp/constants.h"
#include "xmpp/sasl_handler.h"
#include "xmpp/xmpp_login_task.h"

namespace buzz {

std::unique_ptr<XmppEngine> XmppEngine::Create() { return std::make_unique<XmppEngineImpl>(); }

XmppEngineImpl::XmppEngineImpl() : login_task_(std::make_unique<XmppLoginTask>(*this)) {}

XmppEngineImpl::~XmppEngineImpl() = default;

void XmppEngineImpl::StanzaParseHandler::OnStanzaSkipped(const char* reason) {
    quobi::Log::getInstance()->writeLog(quobi::Log::Error, "XmppEngine", "Skipped a stanza: %s", reason);
}

// Destructors are noexcept by default, so without noexcept(false) an exception from a handler
// called here would end the program.
XmppEngineImpl::EnterExit::~EnterExit() noexcept(false) {
    XmppEngineImpl& engine = engine_;
    // If a handler calls SendStanza() during HandleInput(), the depth falls from 2 to 1 there and
    // nothing is written yet. HandleInput() then brings it to 0 and writes everything at once.
    const bool outermost = --engine.operation_depth_ == 0;
    const bool changed = engine.state_ != initial_state_;
    const bool closing = changed && engine.state_ == STATE_CLOSED;
    // A nested call that closes the stream cannot wait for the outermost one:
    // XmppClient::Disconnect() deletes the socket right after the engine's Disconnect() returns,
    // and the end tag would be lost.
    if (outermost || closing) engine.FlushOutput(closing);
    if (!outermost) return;

    for (auto& level : engine.handlers_) std::erase(level, nullptr);
    // Delayed until now because the parser may still have been running further up the call stack.
    if (std::exchange(engine.is_parser_reset_requested_, false)) engine.parser_.Reset();
    // Must stay the last step, since the session handler may delete the engine. If one operation
    // passes through several states, only the final one is reported.
    if (changed && engine.session_handler_) engine.session_handler_->OnStateChange(engine.state_);
}

void XmppEngineImpl::FlushOutput(bool is_closing) {
    if (!output_handler_) return;
    // Empties the buffer before writing, so that a nested flush cannot send the same bytes twice.
    const std::string bytes = std::exchange(output_, std::ostringstream()).str();
    if (!bytes.empty()) output_handler_->WriteOutput(bytes.data(), bytes.size());
    // The handler is cleared before the call, so CloseConnection() runs only once and later
    // flushes do nothing.
    if (is_closing) std::exchange(output_handler_, nullptr)->CloseConnection();
}

template <class T>
XmppResult XmppEngineImpl::SetBeforeConnect(T& setting, T value) {
    // A refused value is dropped with the parameter; for SetSaslHandler() this destroys the
    // handler.
    if (state_ != STATE_START) return RESULT_BAD_STATE;
    setting = std::move(value);
    return RESULT_OK;
}

XmppResult XmppEngineImpl::SetOutputHandler(XmppOutputHandler* handler) {
    return SetBeforeConnect(output_handler_, handler);
}

XmppResult XmppEngineImpl::SetSessionHandler(XmppSessionHandler* handler) {
    return SetBeforeConnect(session_handler_, handler);
}

XmppResult XmppEngineImpl::SetUser(const Jid& jid) { return SetBeforeConnect(user_, jid); }

XmppResult XmppEngineImpl::SetSaslHandler(std::unique_ptr<SaslHandler> handler) {
    return SetBeforeConnect(sasl_handler_, std::move(handler));
}

XmppResult XmppEngineImpl::SetUseTls(bool use_tls) { return SetBeforeConnect(use_tls_, use_tls); }

XmppResult XmppEngineImpl::SetTlsServer(const std::string& host_name, const std::string& domain) {
    // This result can be ignored: the state cannot change between the two calls, so the second
    // returns the same.
    SetBeforeConnect(stream_header_host_, host_name);
    return SetBeforeConnect(certificate_domain_, domain);
}

XmppResult XmppEngineImpl::SetRequestedResource(const std::string& resource) {
    return SetBeforeConnect(requested_resource_, resource);
}

XmppEngine::Error XmppEngineImpl::GetError(int* subcode) const {
    if (subcode) *subcode = error_subcode_;
    return error_;
}

XmppResult XmppEngineImpl::Connect() {
    if (state_ != STATE_START) return RESULT_BAD_STATE;
    const EnterExit operation(*this);
    // Set before the login task runs, because SignalBound() accepts a JID only in STATE_OPENING.
    state_ = STATE_OPENING;
    ContinueLogin(nullptr, false);
    return RESULT_OK;
}

XmppResult XmppEngineImpl::HandleInput(const char* bytes, std::size_t length) {
    if (state_ != STATE_OPENING && state_ != STATE_OPEN) return RESULT_BAD_STATE;
    const EnterExit operation(*this);
    parser_.Parse(bytes, length, false);
    return RESULT_OK;
}

XmppResult XmppEngineImpl::ConnectionClosed(int subcode) {
    const EnterExit operation(*this);
    // Subcode 0 gives ERROR_CONNECTION_CLOSED, any other value ERROR_SOCKET. If the stream is
    // already closed, SignalError() keeps the earlier error.
    SignalError(subcode != 0 ? ERROR_SOCKET : ERROR_CONNECTION_CLOSED, subcode);
    return RESULT_OK;
}

XmppResult XmppEngineImpl::Disconnect() {
    const EnterExit operation(*this);
    if (state_ == STATE_OPEN) output_ << "</stream:stream>";
    state_ = STATE_CLOSED;
    return RESULT_OK;
}

XmppResult XmppEngineImpl::SendStanza(const XmlElement& stanza) {
    if (state_ == STATE_CLOSED) return RESULT_BAD_STATE;
    const EnterExit operation(*this);
    if (login_task_) {
        login_task_->OutgoingStanza(stanza);
    } else {
        InternalSendStanza(stanza);
    }
    return RESULT_OK;
}

XmppResult XmppEngineImpl::SendRaw(std::string_view text) {
    // Unlike SendStanza(), raw text is refused during the login, not delayed.
    if (state_ == STATE_CLOSED || login_task_) return RESULT_BAD_STATE;
    const EnterExit operation(*this);
    output_ << text;
    return RESULT_OK;
}

XmppResult XmppEngineImpl::AddStanzaHandler(XmppStanzaHandler* handler, HandlerLevel level) {
    if (state_ == STATE_CLOSED) return RESULT_BAD_STATE;
    // Only the pointer is stored, so a handler must be removed before it is destroyed.
    handlers_[level].push_back(handler);
    return RESULT_OK;
}

XmppResult XmppEngineImpl::RemoveStanzaHandler(XmppStanzaHandler* handler) {
    bool found = false;
    for (auto& level : handlers_) {
        for (XmppStanzaHandler*& each : level) {
            if (each != handler) continue;
            // PassStanzaToHandlers() may be looping over this list further up the stack. Setting
            // the entry to null keeps its indexes valid; the outermost EnterExit erases it later.
            each = nullptr;
            found = true;
        }
        if (operation_depth_ == 0) std::erase(level, nullptr);
    }
    return found ? RESULT_OK : RESULT_BAD_ARGUMENT;
}

void XmppEngineImpl::StartTls(const std::string& domain) {
    use_tls_ = false;
    if (!output_handler_) return;
    output_handler_->StartTls(certificate_domain_.empty() ? domain : certificate_domain_);
    is_encrypted_ = true;
}

// Leaves the element open, because all later stanzas are its children. Disconnect() writes the end
// tag.
void XmppEngineImpl::InternalSendStart(const std::string& domain) {
    output_ << "<stream:stream to=\"" << (stream_header_host_.empty() ? domain : stream_header_host_)
            << "\" xml:lang=\"" << (language_.empty() ? "*" : language_)
            << "\" version=\"1.0\" oversion=\"2.0\" xmlns:stream=\"" << Constants::ns_stream() << "\" xmlns=\""
            << Constants::ns_client() << "\">\r\n";
}

void XmppEngineImpl::InternalSendStanza(const XmlElement& stanza) {
    // These must match the namespaces that InternalSendStart() writes, since stanzas rely on the
    // stream header for them.
    static const std::vector<NamespaceDeclaration> declared = {{"stream", Constants::ns_stream()},
                                                               {"", Constants::ns_client()}};
    XmlPrinter::PrintXml(output_, stanza, declared);
}

std::string XmppEngineImpl::ChooseBestSaslMechanism(const std::vector<std::string>& offered, bool encrypted) {
    return sasl_handler_ ? sasl_handler_->ChooseBestSaslMechanism(offered, encrypted) : "";
}

std::unique_ptr<SaslMechanism> XmppEngineImpl::GetSaslMechanism(std::string_view name) {
    return sasl_handler_ ? sasl_handler_->CreateSaslMechanism(name) : nullptr;
}

void XmppEngineImpl::SignalBound(const Jid& jid) {
    if (state_ != STATE_OPENING) return;
    bound_jid_ = jid;
    state_ = STATE_OPEN;
}

void XmppEngineImpl::SignalError(Error error, int subcode) {
    if (state_ == STATE_CLOSED) return;
    error_ = error;
    error_subcode_ = subcode;
    state_ = STATE_CLOSED;
}

void XmppEngineImpl::ContinueLogin(const XmlElement* element, bool is_stream_start) {
    login_task_->IncomingStanza(element, is_stream_start);
    // Deleted only after its function has returned, so the task never destroys itself while
    // running. From then on, stanzas reach the handlers.
    if (login_task_->IsDone()) login_task_.reset();
}

void XmppEngineImpl::IncomingStreamStart(const XmlElement& header) {
    if (ShouldIgnoreInput()) return;
    if (login_task_) {
        ContinueLogin(&header, true);
    } else {
        SignalError(ERROR_MALFORMED_XML, 0);
    }
}

void XmppEngineImpl::IncomingStanza(const XmlElement& stanza) {
    if (ShouldIgnoreInput()) return;
    if (stanza.Name() == QN_STREAM_ERROR && state_ != STATE_CLOSED) {
        // Copied so that GetStreamError() can still return it after the received stanza is gone.
        stream_error_ = std::make_unique<XmlElement>(stanza);
        SignalError(ERROR_STREAM, stanza.FirstNamed(QN_XSTREAM_CONFLICT) ? 0 : 1);
        return;
    }
    if (login_task_) return ContinueLogin(&stanza, false);

    PassStanzaToHandlers(stanza, HL_WATCH);
    for (const HandlerLevel level : {HL_FIRST, HL_SECOND, HL_TYPE, HL_LAST}) {
        if (PassStanzaToHandlers(stanza, level)) return;
    }
    const std::string& type = stanza.Attr(QN_TYPE);
    // A request that nobody handled gets an error reply, so its sender does not wait in vain.
    // Results and errors get none, otherwise two sides could answer each other's errors endlessly.
    if (stanza.Name() == QN_IQ && type != STR_RESULT && type != STR_ERROR) {
        SendStanzaError(stanza, XmppStanzaError::FeatureNotImplemented, {});
    }
}

void XmppEngineImpl::IncomingStreamEnd(Error error) {
    if (!ShouldIgnoreInput()) SignalError(error, 0);
}

// Passes the stanza to the handlers of one level until one of them has handled it. Returns whether that has happened.
// At HL_WATCH, all handlers receive the stanza, and the result is false. A handler may add or remove handlers. New
// handlers of this level do not receive this stanza, and removed handlers are null.
bool XmppEngineImpl::PassStanzaToHandlers(const XmlElement& stanza, HandlerLevel level) {
    const std::vector<XmppStanzaHandler*>& handlers = handlers_[level];
    // Uses an index and a fixed count because a handler may append to the vector, which can move
    // its storage and would invalidate iterators.
    for (std::size_t i = 0, count = handlers.size(); i < count; ++i) {
        if (handlers[i] && handlers[i]->HandleStanza(stanza) && level != HL_WATCH) return true;
    }
    return false;
}

}  // namespace buzz
