#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "platform/text/read_number.h"
#include "xmpp/constants.h"
#include "xmpp/xmpp_task.h"

// The base class of the game's requests and pushes, and functions that read the fields of a message. These functions
// accept missing and invalid fields. The tasks run on the XMPP thread, whose task runner owns them.

namespace buzz {

// Returns the first child with this name. If there is none, returns an empty element, whose texts are all "".
const XmlElement& ChildNamed(const XmlElement& parent, const QName& name);
inline const XmlElement& ChildNamed(const XmlElement& parent, std::string_view name) {
    return ChildNamed(parent, QName(parent.Name().Namespace(), name));
}

// Base class of requests and pushes. Their content is usually a `query` element, whose XML namespace identifies the
// message. xmpp_notifier_task.h explains how to add a request, and xmpp_listener_task.h how to add a push.
class MessageTask : public XmppTask {
protected:
    explicit MessageTask(std::string_view name_space);

    const XmlElement& QueryElement(const XmlElement& iq) const { return ChildNamed(iq, query_name_); }

    // Logs that a message is ignored because of its sender. This shows why the game does not work with a new server if
    // a domain of that server is missing in the settings. Each task logs only the first such message, because other
    // players can send any number of them.
    void LogIgnoredSender(const XmlElement& iq);

    const QName query_name_;

private:
    bool has_logged_sender_ = false;
};

// Returns the text of the first child with this name, or the default text if there is no such child.
// XmlElement::TextNamed() does the same with the default "".
std::string TextNamed(const XmlElement& parent, std::string_view name, std::string_view default_text);

// Most flags in messages are the texts "true" and "false".
constexpr std::string_view FlagText(bool flag) { return flag ? "true" : "false"; }
inline bool FlagNamed(const XmlElement& parent, std::string_view name) { return parent.TextNamed(name) == "true"; }

template <std::integral Number = int>
Number NumberNamed(const XmlElement& parent, std::string_view name) {
    return quobi::readNumber<Number>(parent.TextNamed(name));
}

// Calls `read` for each child with this name and returns the results.
template <class Read>
auto ReadAllNamed(const XmlElement& parent, std::string_view name, Read read) {
    std::vector<std::invoke_result_t<Read, const XmlElement&>> list;
    for (const XmlElement& child : parent.ChildrenNamed(name)) list.push_back(read(child));
    return list;
}

inline std::vector<std::string> TextsNamed(const XmlElement& parent, std::string_view name) {
    return ReadAllNamed(parent, name, [](const XmlElement& child) { return child.BodyText(); });
}

// Returns the bare JID of the sender. If the sender is a table, this is also the table's ID.
std::string BareSenderJid(const XmlElement& iq);

}  // namespace buzz
