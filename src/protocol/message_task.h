#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "platform/read_number.h"
#include "xmpp/constants.h"
#include "xmpp/xmpp_task.h"

namespace buzz {

// What the requests and pushes of the game have in common: their content is a `query` element in a namespace of their
// own. How to write one stands in xmpp_notifier_task.h (requests) and xmpp_listener_task.h (pushes).
class MessageTask : public XmppTask {
protected:
    explicit MessageTask(std::string_view name_space);

    // The `query` of a stanza; an empty one when it has none, so that all its texts are "".
    const XmlElement& Query(const XmlElement& iq) const;

    const QName query_name_;

private:
    const XmlElement no_query_{query_name_};
};

// For the fields of a record. XmlElement::TextNamed reads texts; here is one for those that are not "" when missing.
std::string TextNamed(const XmlElement& parent, std::string_view name, std::string_view otherwise);

inline bool FlagNamed(const XmlElement& parent, std::string_view name) { return parent.TextNamed(name) == "true"; }

template <std::integral Number = int>
Number NumberNamed(const XmlElement& parent, std::string_view name) {
    return quobi::readNumber<Number>(parent.TextNamed(name));
}

// The bare JID that the stanza came from; for a table it is the table's id.
std::string BareSender(const XmlElement& iq);

}  // namespace buzz
