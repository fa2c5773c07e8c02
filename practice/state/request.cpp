/*
 * Sends the replies to a request. Answers and refusals both go through
 * ConnectionRegistry::sendReply(), with a function that does the sending on the connection. That
 * function holds copies of the stanza and the payload, so it does not need the Request to exist
 * any longer, but it refers to the connection, which must still exist when it runs.
 */
#include "practice/state/request.h"

#include <utility>

#include "practice/client_connection.h"
#include "practice/state/connection_registry.h"
#include "practice/text.h"

namespace practice {

Request::Request(ConnectionRegistry& connections, ClientConnection& connection, const Element& stanza, Account& person)
    : connections_(connections), connection_(connection), stanza_(stanza), person_(person) {}

const Element& Request::content() const { return stanza_["query"]; }

std::int64_t Request::number(std::string_view field) const { return parseNumber(text(field)); }

void Request::answer(const Xml& reply, std::string_view from) const {
    // A forced refusal replaces the handler's answer, also one made by accept(), and ignores
    // `from`. Explicit refusals keep their own reason.
    if (!forced_refusal_payload_.empty()) return sendRefusal(forced_refusal_payload_);
    const auto sender = from.empty() ? recipient() : std::string(from);
    connections_.sendReply(sender, [&connection = connection_, stanza = stanza_, payload = connections_.markupOf(reply),
                                    sender] { connection.answer(stanza, payload, sender); });
}

void Request::sendRefusal(std::string payload) const {
    connections_.sendReply(recipient(), [&connection = connection_, stanza = stanza_, payload = std::move(payload)] {
        connection.refuse(stanza, payload);
    });
}

void Request::refuse(std::string_view reason) const { sendRefusal(makeRefusalPayload(topic(), reason)); }

// Unlike refuse(), this sends a lone error element with a code attribute, without a `query`.
void Request::refuseWithErrorCode(int code, std::string_view reason) const {
    sendRefusal(Xml("error", reason).set("code", std::to_string(code)).markup());
}

Request Request::copyWithForcedRefusal(std::string refusal_payload) const {
    Request copy = *this;
    copy.forced_refusal_payload_ = std::move(refusal_payload);
    return copy;
}

std::string makeRefusalPayload(std::string_view topic, std::string_view reason) {
    return makeQuery(topic, {{"error", reason}}).markup() + Xml("error", reason).set("xmlns", topic).markup();
}

}  // namespace practice
