/*
 * Builds outgoing chat messages and turns incoming ones into signals. HandleStanza only puts an
 * incoming message into the queue. ProcessStart later takes it out, and EmitMessage picks the
 * signal by the type and content of the message. Outgoing messages are built in full and then
 * handed to SetStanza.
 */
#include "session/chat_tasks.h"

#include <utility>

#include "xmpp/constants.h"

namespace buzz {

namespace {

std::unique_ptr<XmlElement> MakeMessage(const Jid& to, std::string_view type, const std::string& body) {
    auto message = std::make_unique<XmlElement>(QN_MESSAGE);
    message->SetAttr(QN_TO, to.Str());
    message->SetAttr(QN_TYPE, type);
    message->AddElement(QN_BODY, body);
    return message;
}

// Returns the text for a message that could not be delivered, such as "error:404:Not found:" followed by the message.
std::string ErrorText(const XmlElement& message, const XmlElement& error) {
    std::string text = "error:";
    if (error.HasAttr(QN_CODE)) {
        text += error.Attr(QN_CODE) + ":";
        const XmlElement* const reason = error.FirstNamed(QN_STANZA_TEXT);
        text += reason ? reason->BodyText() + ":" : error.BodyText();
    } else {
        text += STR_ERROR;
    }
    return text + message.TextNamed(QN_BODY);
}

}  // namespace

XmppResult MessageOutTask::Send(const Jid& to, const std::string& body) {
    return SetStanza(MakeMessage(to, "chat", body));
}

bool MessagePushTask::HandleStanza(const XmlElement& stanza) {
    // Returning false leaves stanzas of other kinds to other tasks.
    if (stanza.Name() != QN_MESSAGE) return false;
    QueueStanza(stanza);
    return true;
}

// Handles one message per call. STATE_START asks for another call, so the task blocks only once
// the queue is empty.
int MessagePushTask::ProcessStart() {
    const XmlElement* const message = NextStanza();
    if (!message) return STATE_BLOCKED;
    EmitMessage(*message);
    return STATE_START;
}

// The order of the checks matters. Group and normal messages are handled before the check for a
// body, because they may carry only a subject. A message of type error without an error element is
// treated like one of unknown type: it is dropped if it has no body.
void MessagePushTask::EmitMessage(const XmlElement& message) {
    using enum MessageReceivedType;
    const Jid from(message.Attr(QN_FROM));
    const std::string& type = message.Attr(QN_TYPE);
    const std::string& body = message.TextNamed(QN_BODY);
    const XmlElement* const delay = message.FirstNamed(kQnDelayX);
    const bool from_bot = message.FirstNamed(QN_BOT);

    const XmlElement* const error = message.FirstNamed(QN_ERROR);
    if (type == STR_ERROR && error) {
        // The pointer `delay` is converted to the flag, so the flag is true if the element exists,
        // whatever it contains.
        SignalChatMessage(from, ErrorText(message, *error), from_bot ? ErrorFromBot : Error, delay);
    } else if (type == "groupchat") {
        EmitGroupMessage(message, from, delay);
    } else if (type == "normal") {
        const std::string& subject = message.TextNamed(QN_SUBJECT);
        // One of the two elements is enough. The text of the missing one is passed as empty.
        if (message.FirstNamed(QN_BODY) || message.FirstNamed(QN_SUBJECT)) SignalNormalMessage(from, body, subject);
    } else if (!message.FirstNamed(QN_BODY)) {
        return;  // Messages without a text, such as typing notifications, are ignored.
    } else if (type == "chat") {
        SignalChatMessage(from, body, from_bot ? ChatFromBot : Chat, delay);
    } else if (delay && delay->HasAttr(kQnStamp)) {
        SignalStampedMessage(from, body, Chat, true, delay->Attr(kQnStamp));
    } else {
        SignalChatMessage(from, body, Chat, delay);
    }
}

void MessagePushTask::EmitGroupMessage(const XmlElement& message, const Jid& from, bool is_delayed) {
    using enum MessageReceivedType;
    const XmlElement* const body = message.FirstNamed(QN_BODY);
    const XmlElement* const subject = message.FirstNamed(QN_SUBJECT);
    // If both elements exist, the text is the body, and only the type tells that there was a
    // subject.
    if (body) {
        SignalChatMessage(from, body->BodyText(), subject ? GroupChatWithSubject : GroupChat, is_delayed);
    } else if (subject) {
        SignalChatMessage(from, subject->BodyText(), GroupSubject, is_delayed);
    }
}

XmppResult MessageOutTask::SendGroup(const Jid& to, const std::string& body) {
    // Kept in a variable because the extra element must be added before the message is moved away.
    auto message = MakeMessage(to, "groupchat", body);
    message->AddElement(QN_JISP);
    return SetStanza(std::move(message));
}

}  // namespace buzz
