#pragma once

#include <memory>
#include <vector>

#include "xmpp/xmpp_engine.h"

namespace buzz {

class XmppEngineImpl;

// The login, from the first byte to the server's "success". The client talks first and in one go: TLS when wanted,
// the stream header, the login element; nothing is negotiated. Owned and driven by the engine.
class XmppLoginTask {
public:
    explicit XmppLoginTask(XmppEngineImpl& engine);
    ~XmppLoginTask();

    // One step; the first has no element.
    void IncomingStanza(const XmlElement* element, bool is_start);
    // Keeps a copy, to be sent once the login has succeeded.
    void OutgoingStanza(const XmlElement& element);
    bool IsDone() const { return state_ == LOGIN_DONE; }

private:
    enum LoginState { LOGIN_INIT, LOGIN_AWAIT_STREAM, LOGIN_AWAIT_RESULT, LOGIN_DONE };

    void Begin();
    void HandleStartStream(const XmlElement& element, bool is_start);
    void HandleResult(const XmlElement& element);
    void FlushQueuedStanzas();
    void Failure(XmppEngine::Error error);

    XmppEngineImpl& engine_;
    LoginState state_ = LOGIN_INIT;
    std::vector<std::unique_ptr<XmlElement>> queued_stanzas_;
    std::unique_ptr<XmlElement> features_;

public:  // Spare: nothing calls these.
    // For a login that negotiates; this one never waits for the server's features. False for any other element.
    bool HandleFeatures(const XmlElement& element);
    const XmlElement* GetFeature(const QName& name) const;  // of the features that came last; null when there is none
};

}  // namespace buzz
