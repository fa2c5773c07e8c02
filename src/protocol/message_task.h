#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "platform/text/read_number.h"
#include "xmpp/constants.h"
#include "xmpp/xmpp_task.h"

// The base of all requests and pushes, and the tolerant readers of their fields. For the XMPP thread, whose runner owns
// the tasks.

namespace buzz {

// The first child of that name; an empty element when there is none, so that all its texts are "".
const XmlElement& ChildNamed(const XmlElement& parent, const QName& name);
inline const XmlElement& ChildNamed(const XmlElement& parent, std::string_view name) {
    return ChildNamed(parent, QName(parent.Name().Namespace(), name));
}

// What the requests and pushes of the game have in common: their content is a `query` element in a namespace of their
// own. How to write one stands in xmpp_notifier_task.h (requests) and xmpp_listener_task.h (pushes).
class MessageTask : public XmppTask {
protected:
    explicit MessageTask(std::string_view name_space);

    const XmlElement& Query(const XmlElement& iq) const { return ChildNamed(iq, query_name_); }

    const QName query_name_;
};

// For the fields of a record. XmlElement::TextNamed reads texts; here is one for those that are not "" when missing.
std::string TextNamed(const XmlElement& parent, std::string_view name, std::string_view otherwise);

// Flags travel as these words.
constexpr std::string_view FlagText(bool flag) { return flag ? "true" : "false"; }
inline bool FlagNamed(const XmlElement& parent, std::string_view name) { return parent.TextNamed(name) == "true"; }

template <std::integral Number = int>
Number NumberNamed(const XmlElement& parent, std::string_view name) {
    return quobi::readNumber<Number>(parent.TextNamed(name));
}

// What `read` makes of each child of that name.
template <class Read>
auto ListNamed(const XmlElement& parent, std::string_view name, Read read) {
    std::vector<std::invoke_result_t<Read, const XmlElement&>> list;
    for (const XmlElement& child : parent.EachNamed(name)) list.push_back(read(child));
    return list;
}

inline std::vector<std::string> TextsNamed(const XmlElement& parent, std::string_view name) {
    return ListNamed(parent, name, [](const XmlElement& child) { return child.BodyText(); });
}

// The bare JID that the stanza came from; for a table it is the table's id.
std::string BareSender(const XmlElement& iq);

}  // namespace buzz
