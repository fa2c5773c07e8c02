#include "protocol/message_task.h"

#include "protocol/login_context.h"

namespace buzz {

MessageTask::MessageTask(std::string_view name_space)
    : XmppTask(login_context().client, XmppEngine::HL_TYPE), query_name_(name_space, "query") {}

const XmlElement& ChildNamed(const XmlElement& parent, const QName& name) {
    static const XmlElement kNone{QName()};
    const XmlElement* const child = parent.FirstNamed(name);
    return child ? *child : kNone;
}

std::string TextNamed(const XmlElement& parent, std::string_view name, std::string_view default_text) {
    const XmlElement* const child = parent.FirstNamed(name);
    return child ? child->BodyText() : std::string(default_text);
}

std::string BareSenderJid(const XmlElement& iq) { return Jid(iq.Attr(QN_FROM)).BareJid().Str(); }

}  // namespace buzz
