#pragma once

#include "xmpp/constants.h"

// XMPP names that the game's messages do not use.
namespace buzz {

inline constexpr std::string_view NS_PUBSUB = "http://jabber.org/protocol/pubsub";
inline constexpr std::string_view NS_PUBSUB_EVENT = "http://jabber.org/protocol/pubsub#event";
inline constexpr std::string_view NS_DISCO_INFO = "http://jabber.org/protocol/disco#info";
inline constexpr std::string_view NS_DISCO_ITEMS = "http://jabber.org/protocol/disco#items";
inline constexpr std::string_view NS_MUC_OWNER = "http://jabber.org/protocol/muc#owner";
inline constexpr std::string_view NS_MUC_USER = "http://jabber.org/protocol/muc#user";
inline constexpr std::string_view NS_SEARCH = "jabber:iq:search";
inline constexpr std::string_view kNSNickname = "http://jabber.org/protocol/nick";
inline constexpr std::string_view NS_CHATSTATE = "http://jabber.org/protocol/chatstates";
inline constexpr std::string_view kNSTimestamp = "google:timestamp";
inline constexpr std::string_view NS_IQ_REGISTER = "jabber:iq:register";
inline constexpr std::string_view NS_IQ_UNREGISTER = "jabber:iq:register";

inline constexpr std::string_view STR_FROM = "from";
inline constexpr std::string_view STR_TO = "to";
inline constexpr std::string_view STR_BOTH = "both";
inline constexpr std::string_view STR_REMOVE = "remove";
inline constexpr std::string_view STR_TYPE = "type";
inline constexpr std::string_view STR_NAME = "name";
inline constexpr std::string_view STR_ID = "id";
inline constexpr std::string_view STR_JID = "jid";
inline constexpr std::string_view STR_SUBSCRIPTION = "subscription";
inline constexpr std::string_view STR_X = "x";
inline constexpr std::string_view STR_SHOW_OFFLINE = "offline";
inline constexpr std::string_view STR_AFFILIATION_NONE = "none";
inline constexpr std::string_view STR_ROLE_PARTICIPANT = "participant";
inline constexpr std::string_view STR_ASK = "ask";

// The stream and its errors
inline constexpr QName QN_XSTREAM_BAD_FORMAT(Constants::ns_xstream(), "bad-format");
inline constexpr QName QN_XSTREAM_BAD_NAMESPACE_PREFIX(Constants::ns_xstream(), "bad-namespace-prefix");
inline constexpr QName QN_XSTREAM_CONNECTION_TIMEOUT(Constants::ns_xstream(), "connection-timeout");
inline constexpr QName QN_XSTREAM_HOST_GONE(Constants::ns_xstream(), "host-gone");
inline constexpr QName QN_XSTREAM_HOST_UNKNOWN(Constants::ns_xstream(), "host-unknown");
inline constexpr QName QN_XSTREAM_IMPROPER_ADDRESSIING(Constants::ns_xstream(), "improper-addressing");
inline constexpr QName QN_XSTREAM_INTERNAL_SERVER_ERROR(Constants::ns_xstream(), "internal-server-error");
inline constexpr QName QN_XSTREAM_INVALID_FROM(Constants::ns_xstream(), "invalid-from");
inline constexpr QName QN_XSTREAM_INVALID_ID(Constants::ns_xstream(), "invalid-id");
inline constexpr QName QN_XSTREAM_INVALID_NAMESPACE(Constants::ns_xstream(), "invalid-namespace");
inline constexpr QName QN_XSTREAM_INVALID_XML(Constants::ns_xstream(), "invalid-xml");
inline constexpr QName QN_XSTREAM_NOT_AUTHORIZED(Constants::ns_xstream(), "not-authorized");
inline constexpr QName QN_XSTREAM_POLICY_VIOLATION(Constants::ns_xstream(), "policy-violation");
inline constexpr QName QN_XSTREAM_REMOTE_CONNECTION_FAILED(Constants::ns_xstream(), "remote-connection-failed");
inline constexpr QName QN_XSTREAM_RESOURCE_CONSTRAINT(Constants::ns_xstream(), "resource-constraint");
inline constexpr QName QN_XSTREAM_RESTRICTED_XML(Constants::ns_xstream(), "restricted-xml");
inline constexpr QName QN_XSTREAM_SEE_OTHER_HOST(Constants::ns_xstream(), "see-other-host");
inline constexpr QName QN_XSTREAM_SYSTEM_SHUTDOWN(Constants::ns_xstream(), "system-shutdown");
inline constexpr QName QN_XSTREAM_UNDEFINED_CONDITION(Constants::ns_xstream(), "undefined-condition");
inline constexpr QName QN_XSTREAM_UNSUPPORTED_ENCODING(Constants::ns_xstream(), "unsupported-encoding");
inline constexpr QName QN_XSTREAM_UNSUPPORTED_STANZA_TYPE(Constants::ns_xstream(), "unsupported-stanza-type");
inline constexpr QName QN_XSTREAM_UNSUPPORTED_VERSION(Constants::ns_xstream(), "unsupported-version");
inline constexpr QName QN_XSTREAM_XML_NOT_WELL_FORMED(Constants::ns_xstream(), "xml-not-well-formed");
inline constexpr QName QN_XSTREAM_TEXT(Constants::ns_xstream(), "text");

// The login
inline constexpr QName QN_TLS_REQUIRED(Constants::ns_tls(), "required");
inline constexpr QName QN_TLS_PROCEED(Constants::ns_tls(), "proceed");
inline constexpr QName QN_TLS_FAILURE(Constants::ns_tls(), "failure");
inline constexpr QName QN_SASL_MECHANISMS(Constants::ns_sasl(), "mechanisms");
inline constexpr QName QN_SASL_MECHANISM(Constants::ns_sasl(), "mechanism");
inline constexpr QName QN_SASL_CHALLENGE(Constants::ns_sasl(), "challenge");
inline constexpr QName QN_SASL_RESPONSE(Constants::ns_sasl(), "response");
inline constexpr QName QN_SASL_FAILURE(Constants::ns_sasl(), "failure");
inline constexpr QName QN_SASL_INCORRECT_ENCODING(Constants::ns_sasl(), "incorrect-encoding");
inline constexpr QName QN_SASL_INVALID_AUTHZID(Constants::ns_sasl(), "invalid-authzid");
inline constexpr QName QN_SASL_INVALID_MECHANISM(Constants::ns_sasl(), "invalid-mechanism");
inline constexpr QName QN_SASL_MECHANISM_TOO_WEAK(Constants::ns_sasl(), "mechanism-too-weak");
inline constexpr QName QN_SASL_LOCATION_LATITUDE(Constants::ns_sasl(), "latitude");
inline constexpr QName QN_SASL_LOCATION_LONGITUDE(Constants::ns_sasl(), "longitude");
inline constexpr QName QN_SASL_NETWORK_TYPE(Constants::ns_sasl(), "network_type");

inline constexpr QName QN_DIALBACK_RESULT(Constants::ns_dialback(), "result");
inline constexpr QName QN_DIALBACK_VERIFY(Constants::ns_dialback(), "verify");

inline constexpr QName QN_BIND_RESOURCE(Constants::ns_bind(), "resource");
inline constexpr QName QN_BIND_JID(Constants::ns_bind(), "jid");
inline constexpr QName QN_BIND_VERSION(Constants::ns_bind(), "version");
inline constexpr QName QN_BIND_PLATFORM(Constants::ns_bind(), "platform");

inline constexpr QName QN_SESSION_SESSION(Constants::ns_session(), "session");

// Stanzas and their parts
inline constexpr QName QN_THREAD(Constants::ns_client(), "thread");
inline constexpr QName QN_LANG(Constants::ns_client(), "lang");

inline constexpr QName QN_SERVER_MESSAGE(Constants::ns_server(), "message");
inline constexpr QName QN_SERVER_BODY(Constants::ns_server(), "body");
inline constexpr QName QN_SERVER_SUBJECT(Constants::ns_server(), "subject");
inline constexpr QName QN_SERVER_THREAD(Constants::ns_server(), "thread");
inline constexpr QName QN_SERVER_PRESENCE(Constants::ns_server(), "presence");
inline constexpr QName QN_SERVER_SHOW(Constants::ns_server(), "show");
inline constexpr QName QN_SERVER_STATUS(Constants::ns_server(), "status");
inline constexpr QName QN_SERVER_LANG(Constants::ns_server(), "lang");
inline constexpr QName QN_SERVER_PRIORITY(Constants::ns_server(), "priority");
inline constexpr QName QN_SERVER_IQ(Constants::ns_server(), "iq");
inline constexpr QName QN_SERVER_ERROR(Constants::ns_server(), "error");

// Privacy lists, contact lists, vCards, chat states and invitations
inline constexpr QName QN_PRIVACY_QUERY(Constants::ns_privacy(), "query");
inline constexpr QName QN_PRIVACY_ACTIVE(Constants::ns_privacy(), "active");
inline constexpr QName QN_PRIVACY_DEFAULT(Constants::ns_privacy(), "default");
inline constexpr QName QN_PRIVACY_LIST(Constants::ns_privacy(), "list");
inline constexpr QName QN_PRIVACY_ITEM(Constants::ns_privacy(), "item");
inline constexpr QName QN_PRIVACY_IQ(Constants::ns_privacy(), "iq");
inline constexpr QName QN_PRIVACY_MESSAGE(Constants::ns_privacy(), "message");
inline constexpr QName QN_PRIVACY_PRESENCE_IN(Constants::ns_privacy(), "presence-in");
inline constexpr QName QN_PRIVACY_PRESENCE_OUT(Constants::ns_privacy(), "presence-out");

inline constexpr QName QN_ROSTER_QUERY(Constants::ns_roster(), "query");
inline constexpr QName QN_ROSTER_ITEM(Constants::ns_roster(), "item");
inline constexpr QName QN_ROSTER_GROUP(Constants::ns_roster(), "group");

inline constexpr QName QN_VCARD(Constants::ns_vcard(), "vCard");
inline constexpr QName QN_VCARD_FN(Constants::ns_vcard(), "FN");
inline constexpr QName QN_VCARD_PHOTO(Constants::ns_vcard(), "PHOTO");
inline constexpr QName QN_VCARD_PHOTO_BINVAL(Constants::ns_vcard(), "BINVAL");
inline constexpr QName QN_VCARD_NICKNAME(Constants::ns_vcard(), "NICKNAME");
inline constexpr QName QN_VCARD_AVATAR_HASH(Constants::ns_avatar_hash(), "hash");
inline constexpr QName QN_VCARD_AVATAR_HASH_MODIFIED(Constants::ns_avatar_hash(), "modified");
inline constexpr QName kQnNickname(kNSNickname, "nick");

inline constexpr QName QN_CS_ACTIVE(NS_CHATSTATE, "active");
inline constexpr QName QN_CS_COMPOSING(NS_CHATSTATE, "composing");
inline constexpr QName QN_CS_PAUSED(NS_CHATSTATE, "paused");
inline constexpr QName QN_CS_INACTIVE(NS_CHATSTATE, "inactive");
inline constexpr QName QN_CS_GONE(NS_CHATSTATE, "gone");

inline constexpr QName QN_INVITATION("google:subscribe", "invitation");
inline constexpr QName QN_INVITE_NAME("google:subscribe", "name");
inline constexpr QName QN_INVITE_SUBJECT("google:subscribe", "subject");
inline constexpr QName QN_INVITE_MESSAGE("google:subscribe", "body");

inline constexpr QName QN_QUOBI_FRIENDS_QUERY(NS_QUOBI_FRIENDS, "query");
inline constexpr QName QN_QUOBI_FRIENDS_FRIEND(NS_QUOBI_FRIENDS, "friend");
inline constexpr QName QN_QUOBI_FRIENDS_NAME(NS_QUOBI_FRIENDS, "name");
inline constexpr QName QN_QUOBI_FRIENDS_FBID(NS_QUOBI_FRIENDS, "fb_id");
inline constexpr QName QN_QUOBI_FRIENDS_JABBERID(NS_QUOBI_FRIENDS, "jabber_id");
inline constexpr QName QN_QUOBI_FRIENDS_VCARD(NS_QUOBI_FRIENDS, "vcard");
inline constexpr QName QN_QUOBI_FRIENDS_STATUS(NS_QUOBI_FRIENDS, "status");
inline constexpr QName QN_QUOBI_FRIENDS_END(NS_QUOBI_FRIENDS, "end");
inline constexpr QName QN_QUOBI_FRIENDS_MONEY(NS_QUOBI_FRIENDS, "money");

// Attributes
inline constexpr QName QN_NAME("", "name");
inline constexpr QName QN_AFFILIATION("", "affiliation");
inline constexpr QName QN_ROLE("", "role");
inline constexpr QName QN_ENCODING("", "encoding");
inline constexpr QName QN_ACTION("", "action");
inline constexpr QName QN_ORDER("", "order");
inline constexpr QName QN_ASK("", "ask");
inline constexpr QName QN_JID("", "jid");
inline constexpr QName QN_SUBSCRIPTION("", "subscription");
inline constexpr QName QN_TITLE1("", "title1");
inline constexpr QName QN_TITLE2("", "title2");
inline constexpr QName QN_SOURCE("", "source");
inline constexpr QName QN_CATEGORY("", "category");
inline constexpr QName QN_VAR("", "var");
inline constexpr QName QN_LABEL("", "label");
inline constexpr QName kQnMilliseconds("", "ms");
inline constexpr QName QN_XML_LANG(NS_XML, "lang");
inline constexpr QName QN_XMLNS_CLIENT(NS_XMLNS, "client");
inline constexpr QName QN_XMLNS_SERVER(NS_XMLNS, "server");
inline constexpr QName QN_XMLNS_STREAM(NS_XMLNS, "stream");

// Extensions of XMPP
inline constexpr QName QN_PUBSUB(NS_PUBSUB, "pubsub");
inline constexpr QName QN_PUBSUB_ITEMS(NS_PUBSUB, "items");
inline constexpr QName QN_PUBSUB_ITEM(NS_PUBSUB, "item");
inline constexpr QName QN_PUBSUB_EVENT(NS_PUBSUB_EVENT, "event");
inline constexpr QName QN_PUBSUB_EVENT_ITEMS(NS_PUBSUB_EVENT, "items");
inline constexpr QName QN_PUBSUB_EVENT_ITEM(NS_PUBSUB_EVENT, "item");
inline constexpr QName QN_PUBSUB_EVENT_RETRACT(NS_PUBSUB_EVENT, "retract");

inline constexpr QName QN_DISCO_INFO_QUERY(NS_DISCO_INFO, "query");
inline constexpr QName QN_DISCO_IDENTITY(NS_DISCO_INFO, "identity");
inline constexpr QName QN_DISCO_FEATURE(NS_DISCO_INFO, "feature");
inline constexpr QName QN_DISCO_ITEMS_QUERY(NS_DISCO_ITEMS, "query");
inline constexpr QName QN_DISCO_ITEM(NS_DISCO_ITEMS, "item");

inline constexpr QName QN_MUC_ITEM(NS_MUC, "item");
inline constexpr QName QN_MUC_AFFILIATION(NS_MUC, "affiliation");
inline constexpr QName QN_MUC_ROLE(NS_MUC, "role");
inline constexpr QName QN_MUC_OWNER_QUERY(NS_MUC_OWNER, "query");
inline constexpr QName QN_MUC_USER_CONTINUE(NS_MUC_USER, "continue");
inline constexpr QName QN_MUC_USER_X(NS_MUC_USER, "x");
inline constexpr QName QN_MUC_USER_ITEM(NS_MUC_USER, "item");
inline constexpr QName QN_MUC_USER_STATUS(NS_MUC_USER, "status");
inline constexpr QName QN_MUC_USER_INVITE(NS_MUC_USER, "invite");

inline constexpr QName QN_SEARCH_QUERY(NS_SEARCH, "query");
inline constexpr QName QN_SEARCH_ITEM(NS_SEARCH, "item");
inline constexpr QName QN_SEARCH_ROOM_NAME(NS_SEARCH, "room-name");
inline constexpr QName QN_SEARCH_ORGANIZERS_DOMAIN(NS_SEARCH, "organizers-domain");
inline constexpr QName QN_SEARCH_ROOM_JID(NS_SEARCH, "room-jid");

inline constexpr QName QN_IQ_REGISTER_QUERY(NS_IQ_REGISTER, "query");
inline constexpr QName QN_IQ_REGISTER_TYPE(NS_IQ_REGISTER, "type");
inline constexpr QName QN_DISCO_USERNAME(NS_IQ_REGISTER, "username");
inline constexpr QName QN_DISCO_PASSWORD(NS_IQ_REGISTER, "password");
inline constexpr QName QN_IQ_UNREGISTER_QUERY(NS_IQ_UNREGISTER, "query");
inline constexpr QName QN_DISCO_REMOVE(NS_IQ_UNREGISTER, "remove");

inline constexpr QName kQnTime(kNSTimestamp, "time");

}  // namespace buzz
