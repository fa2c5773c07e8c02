#pragma once

#include <deque>
#include <memory>
#include <string>
#include <string_view>

#include "talk/sigslot.h"
#include "talk/task.h"
#include "xmpp/xmpp_engine.h"

namespace buzz {

class XmppClient;

// Base of everything that talks over the XMPP connection: a task below the client that is offered the incoming stanzas
// of its level from its construction until it stops. Claimed ones are queued, which wakes the task to work on them.
class XmppTask : public talk_base::Task, public XmppStanzaHandler, public sigslot::has_slots<> {
public:
    // `parent` is the client or a task of it.
    XmppTask(talk_base::TaskParent* parent, XmppEngine::HandlerLevel level);
    ~XmppTask() override;

    bool HandleStanza(const XmlElement&) override { return false; }
    void Stop() override;

    // Attributes for which there is nothing to write are left out.
    static std::unique_ptr<XmlElement> MakeIq(std::string_view type, const Jid& to, std::string_view id);
    static std::unique_ptr<XmlElement> MakeIqResult(const XmlElement& query);

protected:
    virtual void OnDisconnect() { Error(); }

    // Keeps a copy of the stanza.
    void QueueStanza(const XmlElement& stanza);
    // The oldest one in the queue, or null; valid until the next call.
    const XmlElement* NextStanza();

    XmppResult SendStanza(const XmlElement& stanza);

    // A reply to the request that went to `to` with this id.
    bool MatchResponseIq(const XmlElement& stanza, const Jid& to, std::string_view id) const;
    // The same, but what was sent to nobody in particular may be answered by anybody.
    static bool MatchResponseIqFromArbitrary(const XmlElement& stanza, const Jid& to, std::string_view id);
    // JID_EMPTY stands for the server, which speaks for the user's domain and account too.
    bool MatchStanzaFrom(const XmlElement& stanza, const Jid& to) const;

private:
    void StopImpl();

    XmppClient* client_;
    const std::string id_;
    std::deque<std::unique_ptr<XmlElement>> queue_;
    std::unique_ptr<XmlElement> next_stanza_;

public:  // Spare: nothing calls these.
    static bool MatchRequestIq(const XmlElement& stanza, std::string_view type, const QName& name);
    XmppClient* GetClient() const { return client_; }  // null once it has stopped
    const std::string& task_id() const { return id_; }
    virtual int ProcessReponse() { return STATE_DONE; }
    static bool VerifyTaskRateLimit(const std::string& name, int max_count, int per_seconds);
    XmppResult SendStanzaError(const XmlElement& request, XmppStanzaError condition, std::string_view text);
};

}  // namespace buzz
