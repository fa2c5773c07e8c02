/*
 * Gives the XMPP code one spelling for each protocol name, so that code that builds stanzas and
 * code that recognises them can share it. Namespaces and plain values come first, and the QName
 * constants then pair a namespace with a local name. Both parts matter: `error` exists in the
 * stream namespace and in the client namespace, with different meanings. The constants are inline,
 * so all source files that include this header share one object for each.
 */
#pragma once

#include <string_view>

#include "talk/jid.h"
#include "talk/qname.h"

// XMPP names: namespaces, elements, attributes, and common values. Most names that only the game's own messages use are
// not listed here.
namespace buzz {

// Each function returns a view of a string literal, which lives as long as the program, so callers
// may keep the view. XML compares namespaces letter by letter and never opens them, even if they
// look like a web address. A changed letter or an added slash makes a different namespace.
struct Constants {
    // The stanzas between a client and its server are in this namespace, including their standard
    // children such as `body` and `show`.
    static constexpr std::string_view ns_client() { return "jabber:client"; }
    static constexpr std::string_view ns_stream() { return "http://etherx.jabber.org/streams"; }
    // Holds the conditions inside a stream error. The `error` element around them is in
    // ns_stream().
    static constexpr std::string_view ns_xstream() { return "urn:ietf:params:xml:ns:xmpp-streams"; }
    static constexpr std::string_view ns_tls() { return "urn:ietf:params:xml:ns:xmpp-tls"; }
    static constexpr std::string_view ns_sasl() { return "urn:ietf:params:xml:ns:xmpp-sasl"; }
    // Binding follows the login. It gives the connection its resource, the last part of a full
    // JID.
    static constexpr std::string_view ns_bind() { return "urn:ietf:params:xml:ns:xmpp-bind"; }
    // Holds the conditions inside a stanza error. The `error` element around them is in
    // ns_client().
    static constexpr std::string_view ns_stanza() { return "urn:ietf:params:xml:ns:xmpp-stanzas"; }

    // The following names are used only in folders called `spare`, or not at all.
    static constexpr std::string_view ns_server() { return "jabber:server"; }
    // Servers use dialback to verify each other, so it plays no part in a client's login.
    static constexpr std::string_view ns_dialback() { return "jabber:server:dialback"; }
    static constexpr std::string_view ns_session() { return "urn:ietf:params:xml:ns:xmpp-session"; }
    static constexpr std::string_view ns_privacy() { return "jabber:iq:privacy"; }
    static constexpr std::string_view ns_roster() { return "jabber:iq:roster"; }
    static constexpr std::string_view ns_vcard() { return "vcard-temp"; }
    static constexpr std::string_view ns_avatar_hash() { return "google:avatar"; }
    // Has the same text as kNSVCard below, so a change has to be made in both places.
    static constexpr std::string_view ns_vcard_update() { return "vcard-temp:x:update"; }
    static constexpr std::string_view str_client() { return "client"; }
    static constexpr std::string_view str_server() { return "server"; }
    static constexpr std::string_view str_stream() { return "stream"; }
};

// An empty JID. A stanza to this JID has no `to` attribute, so the server itself handles it.
inline const Jid JID_EMPTY;

// Group chat. A client enters a room by sending it a presence that contains an `x` element of this
// namespace.
inline constexpr std::string_view NS_MUC = "http://jabber.org/protocol/muc";
inline constexpr std::string_view NS_CAPS = "http://jabber.org/protocol/caps";
inline constexpr std::string_view kNSVCard = "vcard-temp:x:update";
inline constexpr std::string_view kNSDelay = "jabber:x:delay";
inline constexpr std::string_view NS_QUOBI_FRIENDS = "quobi:game:contacts";
inline constexpr std::string_view NS_JISP = "jisp:x:jep-0038";

// The four types of an iq. `get` and `set` are requests. `result` and `error` answer them and
// repeat the id of the request.
inline constexpr std::string_view STR_GET = "get";
inline constexpr std::string_view STR_SET = "set";
inline constexpr std::string_view STR_RESULT = "result";
inline constexpr std::string_view STR_ERROR = "error";
// Values of the `show` element in a presence. A presence that is available without further detail
// has no `show` at all.
inline constexpr std::string_view STR_SHOW_AWAY = "away";
inline constexpr std::string_view STR_SHOW_CHAT = "chat";
inline constexpr std::string_view STR_SHOW_DND = "dnd";
inline constexpr std::string_view STR_SHOW_XA = "xa";
// These four are types of a presence, not of an iq. The forms with a final "d" grant or cancel
// what the other two ask for.
inline constexpr std::string_view STR_SUBSCRIBE = "subscribe";
inline constexpr std::string_view STR_SUBSCRIBED = "subscribed";
inline constexpr std::string_view STR_UNSUBSCRIBE = "unsubscribe";
inline constexpr std::string_view STR_UNSUBSCRIBED = "unsubscribed";
// A presence with this type reports that the sender has gone offline. There is no type for being
// online; the attribute is then absent.
inline constexpr std::string_view STR_UNAVAILABLE = "unavailable";

// The stream and its errors
inline constexpr QName QN_STREAM_STREAM(Constants::ns_stream(), "stream");
// The server sends its features again after each restart of the stream, so the list after TLS or
// after the login can differ from the first one.
inline constexpr QName QN_STREAM_FEATURES(Constants::ns_stream(), "features");
// A stream error ends the whole connection, while a stanza error concerns a single stanza.
inline constexpr QName QN_STREAM_ERROR(Constants::ns_stream(), "error");
// Usually means that a newer connection with the same resource has replaced this one.
// QN_STANZA_CONFLICT has the same local name but only rejects a request.
inline constexpr QName QN_XSTREAM_CONFLICT(Constants::ns_xstream(), "conflict");

// The login
inline constexpr QName QN_TLS_STARTTLS(Constants::ns_tls(), "starttls");
inline constexpr QName QN_SASL_AUTH(Constants::ns_sasl(), "auth");
inline constexpr QName QN_SASL_ABORT(Constants::ns_sasl(), "abort");
inline constexpr QName QN_SASL_SUCCESS(Constants::ns_sasl(), "success");
inline constexpr QName QN_SASL_NOT_AUTHORIZED(Constants::ns_sasl(), "not-authorized");
// The server's answer to `abort`, which the client sends to cancel a login.
inline constexpr QName QN_SASL_ABORTED(Constants::ns_sasl(), "aborted");
// Unlike `not-authorized`, this does not say that the credentials are wrong, so a later attempt
// with the same ones can succeed.
inline constexpr QName QN_SASL_TEMPORARY_AUTH_FAILURE(Constants::ns_sasl(), "temporary-auth-failure");
// The names from here to `use_tls` are not part of standard SASL, although they use its namespace.
inline constexpr QName QN_SASL_QUOBIAUTH(Constants::ns_sasl(), "quobiauth");
inline constexpr QName QN_SASL_VERSION(Constants::ns_sasl(), "version");
inline constexpr QName QN_SASL_PLATFORM(Constants::ns_sasl(), "platform");
inline constexpr QName QN_SASL_RESOURCE(Constants::ns_sasl(), "resource");
inline constexpr QName QN_SASL_LANGUAGE(Constants::ns_sasl(), "language");
inline constexpr QName QN_SASL_JID(Constants::ns_sasl(), "jid");
inline constexpr QName QN_SASL_TLS_NOT_SUPPORTED(Constants::ns_sasl(), "tls_not_supported");
inline constexpr QName QN_SASL_USE_TLS(Constants::ns_sasl(), "use_tls");
// Has a namespace of its own, so a search for conditions in the SASL namespace does not find it.
inline constexpr QName QN_MISSING_USERNAME("google:auth", "missing-username");

inline constexpr QName QN_BIND_BIND(Constants::ns_bind(), "bind");

// Errors in replies
inline constexpr QName QN_STANZA_BAD_REQUEST(Constants::ns_stanza(), "bad-request");
inline constexpr QName QN_STANZA_CONFLICT(Constants::ns_stanza(), "conflict");
inline constexpr QName QN_STANZA_FEATURE_NOT_IMPLEMENTED(Constants::ns_stanza(), "feature-not-implemented");
inline constexpr QName QN_STANZA_FORBIDDEN(Constants::ns_stanza(), "forbidden");
// `gone` means that the address is no longer valid, while `redirect` points to another address for
// the time being.
inline constexpr QName QN_STANZA_GONE(Constants::ns_stanza(), "gone");
inline constexpr QName QN_STANZA_INTERNAL_SERVER_ERROR(Constants::ns_stanza(), "internal-server-error");
inline constexpr QName QN_STANZA_ITEM_NOT_FOUND(Constants::ns_stanza(), "item-not-found");
inline constexpr QName QN_STANZA_JID_MALFORMED(Constants::ns_stanza(), "jid-malformed");
inline constexpr QName QN_STANZA_NOT_ACCEPTABLE(Constants::ns_stanza(), "not-acceptable");
inline constexpr QName QN_STANZA_NOT_ALLOWED(Constants::ns_stanza(), "not-allowed");
inline constexpr QName QN_STANZA_PAYMENT_REQUIRED(Constants::ns_stanza(), "payment-required");
inline constexpr QName QN_STANZA_RECIPIENT_UNAVAILABLE(Constants::ns_stanza(), "recipient-unavailable");
inline constexpr QName QN_STANZA_REDIRECT(Constants::ns_stanza(), "redirect");
inline constexpr QName QN_STANZA_REGISTRATION_REQUIRED(Constants::ns_stanza(), "registration-required");
inline constexpr QName QN_STANZA_REMOTE_SERVER_NOT_FOUND(Constants::ns_stanza(), "remote-server-not-found");
inline constexpr QName QN_STANZA_REMOTE_SERVER_TIMEOUT(Constants::ns_stanza(), "remote-server-timeout");
inline constexpr QName QN_STANZA_RESOURCE_CONSTRAINT(Constants::ns_stanza(), "resource-constraint");
inline constexpr QName QN_STANZA_SERVICE_UNAVAILABLE(Constants::ns_stanza(), "service-unavailable");
inline constexpr QName QN_STANZA_SUBSCRIPTION_REQUIRED(Constants::ns_stanza(), "subscription-required");
inline constexpr QName QN_STANZA_UNDEFINED_CONDITION(Constants::ns_stanza(), "undefined-condition");
inline constexpr QName QN_STANZA_UNEXPECTED_REQUEST(Constants::ns_stanza(), "unexpected-request");
// An optional description for people that stands beside the condition. It is not a condition
// itself, so code should not decide by it.
inline constexpr QName QN_STANZA_TEXT(Constants::ns_stanza(), "text");

// Stanzas and their parts
inline constexpr QName QN_MESSAGE(Constants::ns_client(), "message");
inline constexpr QName QN_BODY(Constants::ns_client(), "body");
inline constexpr QName QN_SUBJECT(Constants::ns_client(), "subject");
inline constexpr QName QN_PRESENCE(Constants::ns_client(), "presence");
inline constexpr QName QN_SHOW(Constants::ns_client(), "show");
inline constexpr QName QN_STATUS(Constants::ns_client(), "status");
// Ranges from -128 to 127. A client with a negative priority gets no messages that are addressed
// to the account without a resource.
inline constexpr QName QN_PRIORITY(Constants::ns_client(), "priority");
inline constexpr QName QN_IQ(Constants::ns_client(), "iq");
inline constexpr QName QN_ERROR(Constants::ns_client(), "error");
inline constexpr QName QN_BOT(Constants::ns_client(), "bot");

inline constexpr QName kQnVCardX(kNSVCard, "x");
// Contains the hash of the avatar. If the element is present but empty, the user has no avatar.
inline constexpr QName kQnVCardPhoto(kNSVCard, "photo");
inline constexpr QName QN_CAPS_C(NS_CAPS, "c");

// Names without a namespace
inline constexpr QName QN_VERSION("", "version");
// Attributes without a prefix have no namespace, even if their element has one. The `type` of an
// iq is therefore QN_TYPE, although the iq itself is in ns_client().
inline constexpr QName QN_TO("", "to");
inline constexpr QName QN_FROM("", "from");
inline constexpr QName QN_TYPE("", "type");
inline constexpr QName QN_ID("", "id");
inline constexpr QName QN_CODE("", "code");
inline constexpr QName QN_VALUE("", "value");
inline constexpr QName QN_MECHANISM("", "mechanism");
inline constexpr QName QN_NICK("", "nick");
inline constexpr QName QN_NODE("", "node");
inline constexpr QName QN_VER("", "ver");
inline constexpr QName QN_EXT("", "ext");
inline constexpr QName QN_SECONDS("", "seconds");
inline constexpr QName kQnStamp("", "stamp");

inline constexpr QName QN_MUC_X(NS_MUC, "x");
// Stands inside QN_MUC_X when a client enters a room and limits the old messages that the room
// sends. With `seconds` set to 180, only those of the last three minutes arrive.
inline constexpr QName QN_HISTORY(NS_MUC, "history");

// The local name `x` occurs in four namespaces here, so it does not identify an extension by
// itself.
inline constexpr QName kQnDelayX(kNSDelay, "x");
inline constexpr QName QN_JISP(NS_JISP, "x");

}  // namespace buzz
