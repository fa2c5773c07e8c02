#pragma once

#include <cstddef>
#include <memory>
#include <string>
#include <string_view>

#include "talk/jid.h"
#include "talk/xml_element.h"

namespace buzz {

class SaslHandler;

enum XmppResult { RESULT_OK, RESULT_BAD_ARGUMENT, RESULT_BAD_STATE };

// The conditions of an error reply, by their names in XMPP.
enum class XmppStanzaError {
    BadRequest,
    Conflict,
    FeatureNotImplemented,
    Forbidden,
    Gone,
    InternalServerError,
    ItemNotFound,
    JidMalformed,
    NotAcceptable,
    NotAllowed,
    PaymentRequired,
    RecipientUnavailable,
    Redirect,
    RegistrationRequired,
    RemoteServerNotFound,
    RemoteServerTimeout,
    ResourceConstraint,
    ServiceUnavailable,
    SubscriptionRequired,
    UndefinedCondition,
    UnexpectedRequest,
};

// The connection, as the engine sees it.
class XmppOutputHandler {
public:
    virtual ~XmppOutputHandler() = default;
    virtual void WriteOutput(const char* bytes, std::size_t length) = 0;
    virtual void StartTls(const std::string& domain) = 0;
    virtual void CloseConnection() = 0;
};

class XmppStanzaHandler {
public:
    virtual ~XmppStanzaHandler() = default;
    // True claims the stanza: nobody after this handler sees it.
    virtual bool HandleStanza(const XmlElement& stanza) = 0;
};

class XmppSessionHandler;

// The protocol of one stream to the server. It knows no sockets: bytes come in through HandleInput and go out through
// the output handler, everything that one call causes in a single write. It lives for one login, on the XMPP thread.
class XmppEngine {
public:
    // The session hands these numbers on, so they are fixed.
    enum State { STATE_NONE, STATE_START, STATE_OPENING, STATE_OPEN, STATE_CLOSED };

    enum Error {
        ERROR_NONE,
        ERROR_MALFORMED_XML,
        ERROR_STREAM,  // the server said so; see GetStreamError. Subcode 0: the account is in use elsewhere
        ERROR_VERSION,
        ERROR_NOT_AUTHORIZED,
        ERROR_TLS_FAILED,
        ERROR_AUTH_FAILED,  // but the account and its password may be right
        ERROR_BINDING_FAILED,
        ERROR_CONNECTION_CLOSED,
        ERROR_STREAM_CLOSED,
        ERROR_SOCKET,  // its subcode is the system's error number
        ERROR_RESERVED_11,
        ERROR_MISSING_USERNAME,
        ERROR_TLS_NOT_SUPPORTED,  // log in at the plain server
        ERROR_USE_TLS,            // log in at the TLS server
    };

    // Where a stanza handler stands in the queue. Watchers see everything and claim nothing; the levels after them are
    // asked in their order until one claims the stanza. Handlers at HL_NONE are never asked.
    enum HandlerLevel { HL_NONE, HL_WATCH, HL_FIRST, HL_SECOND, HL_TYPE, HL_LAST };

    static std::unique_ptr<XmppEngine> Create();
    virtual ~XmppEngine() = default;

    // Only before Connect. The handlers outlive the engine; null takes one away.
    virtual XmppResult SetOutputHandler(XmppOutputHandler* handler) = 0;
    virtual XmppResult SetSessionHandler(XmppSessionHandler* handler) = 0;
    virtual XmppResult SetUser(const Jid& jid) = 0;
    virtual XmppResult SetSaslHandler(std::unique_ptr<SaslHandler> handler) = 0;
    virtual XmppResult SetUseTls(bool use_tls) = 0;
    // The name that the stream is opened to, and the one that the server's certificate must bear; where one is empty,
    // the user's domain serves.
    virtual XmppResult SetTlsServer(const std::string& host_name, const std::string& domain) = 0;
    virtual XmppResult SetRequestedResource(const std::string& resource) = 0;
    virtual void SetLanguage(const std::string& language) = 0;

    virtual const Jid& GetUser() const = 0;
    virtual const std::string& GetRequestedResource() const = 0;
    virtual bool GetUseTls() const = 0;
    virtual State GetState() const = 0;
    virtual bool IsEncrypted() const = 0;
    // What closed the stream; never replaced by what goes wrong afterwards.
    virtual Error GetError(int* subcode) const = 0;
    virtual const XmlElement* GetStreamError() const = 0;
    virtual const Jid& FullJid() const = 0;  // as the server gave it; empty when it gave none
    virtual std::string NextId() = 0;

    virtual XmppResult Connect() = 0;
    virtual XmppResult HandleInput(const char* bytes, std::size_t length) = 0;
    virtual XmppResult ConnectionClosed(int subcode) = 0;
    virtual XmppResult Disconnect() = 0;

    // What is sent during the login leaves after it.
    virtual XmppResult SendStanza(const XmlElement& stanza) = 0;
    virtual XmppResult SendRaw(std::string_view text) = 0;
    virtual XmppResult SendStanzaError(const XmlElement& stanza, XmppStanzaError condition, std::string_view text) = 0;

    virtual XmppResult AddStanzaHandler(XmppStanzaHandler* handler, HandlerLevel level) = 0;
    virtual XmppResult RemoveStanzaHandler(XmppStanzaHandler* handler) = 0;
};

class XmppSessionHandler {
public:
    virtual ~XmppSessionHandler() = default;
    // The engine's last act in a call: it may be deleted here.
    virtual void OnStateChange(XmppEngine::State state) = 0;
};

}  // namespace buzz
