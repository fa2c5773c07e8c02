#pragma once

#include <list>
#include <string>

#include "xmpp/xmpp_engine.h"

namespace buzz {

using XmppIqCookie = const void*;

class XmppIqHandler {
public:
    virtual ~XmppIqHandler() = default;
    virtual void IqResponse(XmppIqCookie cookie, const XmlElement& stanza) = 0;
};

// Sends requests without creating a task for each of them. The reply is passed to the handler of the request. The reply
// must come from the address to which the request was sent. Destroy this object before the engine.
class IqRequests final : public XmppStanzaHandler {
public:
    explicit IqRequests(XmppEngine& engine) : engine_(engine) { engine_.AddStanzaHandler(this, XmppEngine::HL_FIRST); }
    ~IqRequests() override { engine_.RemoveStanzaHandler(this); }
    IqRequests(const IqRequests&) = delete;

    XmppResult SendIq(const XmlElement& iq, XmppIqHandler* handler, XmppIqCookie* cookie);
    XmppResult RemoveIqHandler(XmppIqCookie cookie, XmppIqHandler** handler);

    bool HandleStanza(const XmlElement& stanza) override;

private:
    struct XmppIqEntry {
        std::string id;
        std::string to;
        XmppIqHandler* handler;
    };

    XmppEngine& engine_;
    std::list<XmppIqEntry> iq_entries_;
};

}  // namespace buzz
