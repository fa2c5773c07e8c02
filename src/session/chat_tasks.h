#pragma once

#include <string>

#include "xmpp/out_task.h"

// Chat between players, as XMPP's own messages. The tasks live on the XMPP thread and belong to the client of their
// login.

enum class MessageReceivedType {
    Chat = 1,
    ChatFromBot = 5,
    GroupChat = 6,
    GroupSubject = 7,  // the text is the group's new subject
    GroupChatWithSubject = 8,
    Error = 9,
    ErrorFromBot = 10,
};

namespace buzz {

// Sends one chat text to a player or a group.
class MessageOutTask : public OutTask {
public:
    explicit MessageOutTask(talk_base::TaskParent* client) : OutTask(client) {}

    XmppResult Send(const Jid& to, const std::string& body);

public:  // Spare: nothing calls these.
    XmppResult SendGroup(const Jid& to, const std::string& body);
};

// Hears all messages of a login. The signals come on the XMPP thread.
class MessagePushTask : public XmppTask {
public:
    explicit MessagePushTask(talk_base::TaskParent* client) : XmppTask(client, XmppEngine::HL_TYPE) {}

    sigslot::signal<const Jid& /*from*/, const std::string& /*text*/, MessageReceivedType, bool /*delayed*/>
        SignalChatMessage;
    sigslot::signal<const Jid& /*from*/, const std::string& /*body*/, const std::string& /*subject*/>
        SignalNormalMessage;
    // A late message that says when it was written.
    sigslot::signal<const Jid& /*from*/, const std::string& /*body*/, MessageReceivedType, bool /*delayed*/,
                    const std::string& /*stamp*/>
        SignalStampedMessage;

private:
    bool HandleStanza(const XmlElement& stanza) override;
    int ProcessStart() override;
    void Tell(const XmlElement& message);
    void TellGroupChat(const XmlElement& message, const Jid& from, bool delayed);
};

}  // namespace buzz
