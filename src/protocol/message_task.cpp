#include "protocol/message_task.h"

#include "protocol/task_session.h"

namespace buzz {

MessageTask::MessageTask(std::string_view name_space)
    : XmppTask(task_session().client, XmppEngine::HL_TYPE), query_name_(name_space, "query") {}

const XmlElement& ChildNamed(const XmlElement& parent, const QName& name) {
    static const XmlElement kNone{QName()};
    const XmlElement* const child = parent.FirstNamed(name);
    return child ? *child : kNone;
}

std::string TextNamed(const XmlElement& parent, std::string_view name, std::string_view otherwise) {
    const XmlElement* const child = parent.FirstNamed(name);
    return child ? child->BodyText() : std::string(otherwise);
}

std::string BareSender(const XmlElement& iq) { return Jid(iq.Attr(QN_FROM)).BareJid().Str(); }

}  // namespace buzz
