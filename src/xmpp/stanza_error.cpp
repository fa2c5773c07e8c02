/*
 * Turns a received stanza into an error reply. The numeric value of the condition selects a row of
 * a constant table, which supplies the condition element, the type and the code. The finished
 * reply goes through SendStanza(), so during a login it is delayed like other stanzas.
 */
#include "xmpp/constants.h"
#include "xmpp/xmpp_engine_impl.h"

namespace buzz {

namespace {

// The table is constexpr, so each condition must refer to a QName with static storage duration.
struct ErrorKind {
    const QName& condition;
    std::string_view type;
    std::string_view code;
};

// The entries have the same order as XmppStanzaError.
constexpr ErrorKind kErrorKinds[] = {
    {QN_STANZA_BAD_REQUEST, "modify", "400"},
    {QN_STANZA_CONFLICT, "cancel", "409"},
    {QN_STANZA_FEATURE_NOT_IMPLEMENTED, "cancel", "501"},
    {QN_STANZA_FORBIDDEN, "auth", "403"},
    {QN_STANZA_GONE, "modify", "302"},
    {QN_STANZA_INTERNAL_SERVER_ERROR, "wait", "500"},
    {QN_STANZA_ITEM_NOT_FOUND, "cancel", "404"},
    {QN_STANZA_JID_MALFORMED, "modify", "400"},
    {QN_STANZA_NOT_ACCEPTABLE, "cancel", "406"},
    {QN_STANZA_NOT_ALLOWED, "cancel", "405"},
    {QN_STANZA_PAYMENT_REQUIRED, "auth", "402"},
    {QN_STANZA_RECIPIENT_UNAVAILABLE, "wait", "404"},
    {QN_STANZA_REDIRECT, "modify", "302"},
    {QN_STANZA_REGISTRATION_REQUIRED, "auth", "407"},
    {QN_STANZA_REMOTE_SERVER_NOT_FOUND, "cancel", "404"},
    {QN_STANZA_REMOTE_SERVER_TIMEOUT, "wait", "502"},
    {QN_STANZA_RESOURCE_CONSTRAINT, "wait", "500"},
    {QN_STANZA_SERVICE_UNAVAILABLE, "cancel", "503"},
    {QN_STANZA_SUBSCRIPTION_REQUIRED, "auth", "407"},
    {QN_STANZA_UNDEFINED_CONDITION, "wait", "500"},
    {QN_STANZA_UNEXPECTED_REQUEST, "wait", "400"},
};

}  // namespace

// Sends the stanza back to its sender with its whole content, followed by the error.
XmppResult XmppEngineImpl::SendStanzaError(const XmlElement& stanza, XmppStanzaError condition, std::string_view text) {
    // SendStanza() would refuse as well, but checking here avoids copying the stanza for nothing.
    if (state_ == STATE_CLOSED) return RESULT_BAD_STATE;
    std::vector<XmlAttr> attributes = {{QN_TYPE, std::string(STR_ERROR)}};
    for (const XmlAttr& attribute : stanza.Attrs()) {
        // The old type is dropped because the new one is already in the list. For example,
        // from="a" to="b" id="7" type="get" becomes type="error" to="a" id="7". The id survives,
        // so the sender can match the reply to its request.
        if (attribute.name == QN_TO || attribute.name == QN_TYPE) continue;
        attributes.push_back({attribute.name == QN_FROM ? QN_TO : attribute.name, attribute.value});
    }
    XmlElement reply(stanza.Name(), std::move(attributes));
    for (const XmlChild* child = stanza.FirstChild(); child; child = child->NextSibling()) {
        if (const XmlElement* element = child->AsElement()) {
            // The reply owns its children, and the received stanza is const, so each element is
            // copied.
            reply.AddElement(std::make_unique<XmlElement>(*element));
        } else {
            reply.AddText(*child->AsText());
        }
    }
    // Conflict has the value 1 and selects the second row, "cancel" and "409". A new condition
    // needs a row at the same position, or later conditions select wrong rows.
    const ErrorKind& kind = kErrorKinds[static_cast<std::size_t>(condition)];
    XmlElement& error = reply.AddElement(QN_ERROR);
    error.SetAttr(QN_CODE, kind.code);
    error.SetAttr(QN_TYPE, kind.type);
    error.AddElement(kind.condition);
    if (!text.empty()) error.AddElement(QN_STANZA_TEXT, text);
    return SendStanza(reply);
}

}  // namespace buzz
