#include "xmpp/spare/iq_requests.h"

#include <algorithm>

#include "xmpp/constants.h"

namespace buzz {

XmppResult IqRequests::SendIq(const XmlElement& iq, XmppIqHandler* handler, XmppIqCookie* cookie) {
    if (engine_.GetState() == XmppEngine::STATE_CLOSED) return RESULT_BAD_STATE;
    const std::string& type = iq.Attr(QN_TYPE);
    if (!handler || iq.Name() != QN_IQ || (type != STR_GET && type != STR_SET) || !iq.HasAttr(QN_ID)) {
        return RESULT_BAD_ARGUMENT;
    }
    const XmppIqEntry& entry = iq_entries_.emplace_back(XmppIqEntry{iq.Attr(QN_ID), iq.Attr(QN_TO), handler});
    if (cookie) *cookie = &entry;
    return engine_.SendStanza(iq);
}

XmppResult IqRequests::RemoveIqHandler(XmppIqCookie cookie, XmppIqHandler** handler) {
    const auto entry = std::ranges::find_if(iq_entries_, [&](const XmppIqEntry& each) { return &each == cookie; });
    if (entry == iq_entries_.end()) return RESULT_BAD_ARGUMENT;
    if (handler) *handler = entry->handler;
    iq_entries_.erase(entry);
    return RESULT_OK;
}

bool IqRequests::HandleStanza(const XmlElement& stanza) {
    const std::string& type = stanza.Attr(QN_TYPE);
    if (stanza.Name() != QN_IQ || (type != STR_RESULT && type != STR_ERROR)) return false;
    const auto entry = std::ranges::find_if(iq_entries_, [&](const XmppIqEntry& each) {
        return each.id == stanza.Attr(QN_ID) && each.to == stanza.Attr(QN_FROM);
    });
    if (entry == iq_entries_.end()) return false;
    std::list<XmppIqEntry> answered;
    answered.splice(answered.begin(), iq_entries_, entry);
    answered.front().handler->IqResponse(&answered.front(), stanza);
    return true;
}

}  // namespace buzz
