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

// Error conditions that XMPP defines for an error reply.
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

// The interface through which the engine sends data and controls the connection.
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
    // Returns true if it has handled the stanza. The stanza is then not passed to the next handlers. The result is
    // ignored at HL_WATCH.
    virtual bool HandleStanza(const XmlElement& stanza) = 0;
};

class XmppSessionHandler;

// Implements the XMPP protocol for one connection to the server. The engine does not use sockets: received data is
// passed to HandleInput(), and data to send is passed to the output handler. All output of one call is passed on in a
// single write. Each login has its own engine, which runs on the XMPP thread.
class XmppEngine {
public:
    enum State { STATE_NONE, STATE_START, STATE_OPENING, STATE_OPEN, STATE_CLOSED };

    enum Error {
        ERROR_NONE,
        ERROR_MALFORMED_XML,
        // The server has sent an error, see GetStreamError(). The subcode is 0 if the account has logged in elsewhere,
        // otherwise 1.
        ERROR_STREAM,
        ERROR_VERSION,
        ERROR_NOT_AUTHORIZED,
        ERROR_TLS_FAILED,
        ERROR_AUTH_FAILED,  // The login has failed, but the account and the password may still be correct.
        ERROR_BINDING_FAILED,
        ERROR_CONNECTION_CLOSED,
        ERROR_STREAM_CLOSED,
        ERROR_SOCKET,  // The subcode is the one that was passed to ConnectionClosed().
        ERROR_RESERVED_11,
        ERROR_MISSING_USERNAME,
        ERROR_TLS_NOT_SUPPORTED,  // The client must use the server without TLS.
        ERROR_USE_TLS,            // The client must use the server with TLS.
    };

    // The order in which a stanza is passed to the handlers. All handlers at HL_WATCH receive it first. The other
    // levels follow in this order, until a handler has handled the stanza. Handlers at HL_NONE receive no stanzas.
    enum HandlerLevel { HL_NONE, HL_WATCH, HL_FIRST, HL_SECOND, HL_TYPE, HL_LAST };

    static std::unique_ptr<XmppEngine> Create();
    virtual ~XmppEngine() = default;

    // Call the following functions only before Connect(). The engine does not own the output handler and the session
    // handler. Null removes a handler.
    virtual XmppResult SetOutputHandler(XmppOutputHandler* handler) = 0;
    virtual XmppResult SetSessionHandler(XmppSessionHandler* handler) = 0;
    virtual XmppResult SetUser(const Jid& jid) = 0;
    virtual XmppResult SetSaslHandler(std::unique_ptr<SaslHandler> handler) = 0;
    virtual XmppResult SetUseTls(bool use_tls) = 0;
    // Sets the host name in the stream header, and the domain for which the server's certificate must be valid. If one
    // of them is empty, the user's domain is used instead.
    virtual XmppResult SetTlsServer(const std::string& host_name, const std::string& domain) = 0;
    virtual XmppResult SetRequestedResource(const std::string& resource) = 0;
    virtual void SetLanguage(const std::string& language) = 0;

    virtual const Jid& GetUser() const = 0;
    virtual const std::string& GetRequestedResource() const = 0;
    virtual bool GetUseTls() const = 0;
    virtual State GetState() const = 0;
    virtual bool IsEncrypted() const = 0;
    // Returns the error that has closed the stream. Later errors do not replace it.
    virtual Error GetError(int* subcode) const = 0;
    virtual const XmlElement* GetStreamError() const = 0;
    virtual const Jid& FullJid() const = 0;  // empty until the server has assigned it
    virtual std::string NextId() = 0;

    virtual XmppResult Connect() = 0;
    virtual XmppResult HandleInput(const char* bytes, std::size_t length) = 0;
    virtual XmppResult ConnectionClosed(int subcode) = 0;
    virtual XmppResult Disconnect() = 0;

    // Delays the stanza until the login has succeeded.
    virtual XmppResult SendStanza(const XmlElement& stanza) = 0;
    virtual XmppResult SendRaw(std::string_view text) = 0;
    virtual XmppResult SendStanzaError(const XmlElement& stanza, XmppStanzaError condition, std::string_view text) = 0;

    virtual XmppResult AddStanzaHandler(XmppStanzaHandler* handler, HandlerLevel level) = 0;
    virtual XmppResult RemoveStanzaHandler(XmppStanzaHandler* handler) = 0;
};

class XmppSessionHandler {
public:
    virtual ~XmppSessionHandler() = default;
    // The engine calls this at the end of an operation, so the engine may be deleted here.
    virtual void OnStateChange(XmppEngine::State state) = 0;
};

}  // namespace buzz
