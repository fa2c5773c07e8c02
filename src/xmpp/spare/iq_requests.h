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

// Requests without a task of their own. The reply, from the very address that was asked, goes to the request's handler,
// and to no task. Ends before the engine.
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
