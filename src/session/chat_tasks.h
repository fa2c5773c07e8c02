#pragma once

#include <string>

#include "xmpp/out_task.h"

// Tasks that send and receive chat messages between players as standard XMPP messages. They live on the XMPP thread and
// belong to the XmppClient of their login.

enum class MessageReceivedType {
    Chat = 1,
    ChatFromBot = 5,
    GroupChat = 6,
    GroupSubject = 7,  // The text is the new subject of the group.
    GroupChatWithSubject = 8,
    Error = 9,
    ErrorFromBot = 10,
};

namespace buzz {

// Sends one chat message.
class MessageOutTask : public OutTask {
public:
    explicit MessageOutTask(talk_base::TaskParent* client) : OutTask(client) {}

    XmppResult Send(const Jid& to, const std::string& body);

public:  // The rest of this class is unused so far, but kept for later features.
    XmppResult SendGroup(const Jid& to, const std::string& body);
};

// Receives the chat messages of a login. The signals are emitted on the XMPP thread.
class MessagePushTask : public XmppTask {
public:
    explicit MessagePushTask(talk_base::TaskParent* client) : XmppTask(client, XmppEngine::HL_TYPE) {}

    sigslot::signal<const Jid& /*from*/, const std::string& /*text*/, MessageReceivedType, bool /*delayed*/>
        SignalChatMessage;
    sigslot::signal<const Jid& /*from*/, const std::string& /*body*/, const std::string& /*subject*/>
        SignalNormalMessage;
    // Emitted instead of SignalChatMessage for a delayed message with a time stamp, if its type is missing or unknown.
    sigslot::signal<const Jid& /*from*/, const std::string& /*body*/, MessageReceivedType, bool /*delayed*/,
                    const std::string& /*stamp*/>
        SignalStampedMessage;

private:
    bool HandleStanza(const XmlElement& stanza) override;
    int ProcessStart() override;
    void EmitMessage(const XmlElement& message);
    void EmitGroupMessage(const XmlElement& message, const Jid& from, bool is_delayed);
};

}  // namespace buzz
