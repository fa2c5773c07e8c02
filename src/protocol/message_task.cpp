/*
 * Gives requests and pushes their common base, and reads fields from their XML so that callers
 * need no null checks. A missing child becomes a shared empty element or a default text.
 */
#include "protocol/message_task.h"

#include <algorithm>
#include <utility>

#include "platform/log.h"
#include "protocol/login_context.h"

namespace buzz {

MessageTask::MessageTask(std::string_view name_space)
    : XmppTask(login_context().client, XmppEngine::HL_TYPE), query_name_(name_space, "query") {}

void MessageTask::LogIgnoredSender(const XmlElement& iq) {
    constexpr std::size_t kMaxLength = 200;
    if (std::exchange(has_logged_sender_, true)) return;
    // A line break in the address could add a false line to the log.
    std::string sender = iq.Attr(QN_FROM).substr(0, kMaxLength);
    // The parameter is unsigned because bytes from 0x80 up, as in UTF-8 text, would be negative
    // where char is signed, and would be replaced too.
    std::ranges::replace_if(
        sender, [](unsigned char c) { return c < ' ' || c == 0x7f; }, '?');
    quobi::Log::getInstance()->writeLog(quobi::Log::Error, "MessageTask", "Ignored %s from an unexpected address: %s",
                                        std::string(query_name_.Namespace()).c_str(), sender.c_str());
}

const XmlElement& ChildNamed(const XmlElement& parent, const QName& name) {
    // Static because callers get a reference to it, which must stay valid after the call.
    static const XmlElement kNone{QName()};
    const XmlElement* const child = parent.FirstNamed(name);
    return child ? *child : kNone;
}

std::string TextNamed(const XmlElement& parent, std::string_view name, std::string_view default_text) {
    const XmlElement* const child = parent.FirstNamed(name);
    // The default stands in only for a missing child. A child that is present but empty gives its
    // own empty text.
    return child ? child->BodyText() : std::string(default_text);
}

std::string BareSenderJid(const XmlElement& iq) { return Jid(iq.Attr(QN_FROM)).BareJid().Str(); }

}  // namespace buzz
