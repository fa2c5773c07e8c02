#pragma once

#include <memory>
#include <vector>

#include "xmpp/xmpp_engine.h"

namespace buzz {

class XmppEngineImpl;

// Performs the login, from the first byte to the server's "success". The client starts TLS if requested, and sends the
// stream header and the login element without waiting for a reply. Nothing is negotiated. The engine owns this task and
// calls it.
class XmppLoginTask {
public:
    explicit XmppLoginTask(XmppEngineImpl& engine);
    ~XmppLoginTask();

    // Continues the login with the received element. The first call begins the login and has no element.
    void IncomingStanza(const XmlElement* element, bool is_stream_start);
    // Stores a copy of the stanza. The copy is sent after the login has succeeded.
    void OutgoingStanza(const XmlElement& element);
    bool IsDone() const { return state_ == LOGIN_DONE; }

private:
    enum LoginState { LOGIN_INIT, LOGIN_AWAIT_STREAM, LOGIN_AWAIT_RESULT, LOGIN_DONE };

    void StartLogin();
    void HandleStartStream(const XmlElement& element, bool is_stream_start);
    void HandleLoginResult(const XmlElement& element);
    void FlushQueuedStanzas();
    void Failure(XmppEngine::Error error);

    XmppEngineImpl& engine_;
    LoginState state_ = LOGIN_INIT;
    std::vector<std::unique_ptr<XmlElement>> queued_stanzas_;
    std::unique_ptr<XmlElement> server_features_;

public:  // The rest of this class is unused so far, but kept for later features.
    // Stores the features that the server offers, for a login that negotiates them. Returns false if the element is not
    // a list of features.
    bool HandleFeatures(const XmlElement& element);
    // Returns one of the stored features, or null if the server does not offer it.
    const XmlElement* GetFeature(const QName& name) const;
};

}  // namespace buzz
