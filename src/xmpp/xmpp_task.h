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

// Base class of the tasks that use the XMPP connection. From its construction until it stops, a task receives incoming
// stanzas in HandleStanza(), as XmppEngine::HandlerLevel describes. The derived class can add a stanza to the queue,
// which wakes the task.
class XmppTask : public talk_base::Task, public XmppStanzaHandler, public sigslot::has_slots<> {
public:
    // `parent` is the client or one of its tasks.
    XmppTask(talk_base::TaskParent* parent, XmppEngine::HandlerLevel level);
    ~XmppTask() override;

    bool HandleStanza(const XmlElement&) override { return false; }
    void Stop() override;

    // Creates an iq stanza. An empty argument adds no attribute.
    static std::unique_ptr<XmlElement> MakeIq(std::string_view type, const Jid& to, std::string_view id);
    static std::unique_ptr<XmlElement> MakeIqResult(const XmlElement& request);

protected:
    virtual void OnDisconnect() { Error(); }

    // Adds a copy of the stanza to the queue and wakes the task.
    void QueueStanza(const XmlElement& stanza);
    // Removes the oldest stanza from the queue and returns it. Returns null if the queue is empty. The pointer is valid
    // until the next call.
    const XmlElement* NextStanza();

    XmppResult SendStanza(const XmlElement& stanza);

    // Returns whether the stanza is an iq stanza from `to` with this id. Does not check that it is a reply.
    bool MatchResponseIq(const XmlElement& stanza, const Jid& to, std::string_view id) const;
    // Like MatchResponseIq(), but if `to` is JID_EMPTY, the reply may come from any sender.
    static bool MatchResponseIqFromArbitrary(const XmlElement& stanza, const Jid& to, std::string_view id);
    // Returns whether the stanza comes from `to`. JID_EMPTY means the server, which may also use the user's domain or
    // bare JID as the sender.
    bool MatchStanzaFrom(const XmlElement& stanza, const Jid& to) const;

private:
    void StopImpl();

    XmppClient* client_;
    const std::string task_id_;
    std::deque<std::unique_ptr<XmlElement>> received_stanzas_;
    std::unique_ptr<XmlElement> next_stanza_;

public:  // The rest of this class is unused so far, but kept for later features.
    static bool MatchRequestIq(const XmlElement& stanza, std::string_view type, const QName& name);
    XmppClient* GetClient() const { return client_; }  // null after the task has stopped
    const std::string& task_id() const { return task_id_; }
    virtual int ProcessReponse() { return STATE_DONE; }
    static bool VerifyTaskRateLimit(const std::string& name, int max_count, int per_seconds);
    XmppResult SendStanzaError(const XmlElement& request, XmppStanzaError condition, std::string_view text);
};

}  // namespace buzz
