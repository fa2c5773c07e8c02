/*
 * Answers or refuses one stanza from a client. Replies travel through `Post::carry` under their
 * sender's name, so they share the delay of that sender's pushes and keep their order with them. A
 * denied copy of a request turns any later answer into the stored refusal.
 */
#include "practice/house/request.h"

#include <utility>

#include "practice/house/post.h"
#include "practice/player.h"
#include "practice/text.h"

namespace practice {

Request::Request(Post& post, Player& line, const Element& stanza, Account& person)
    : post_(post), line_(line), stanza_(stanza), person_(person) {}

const Element& Request::content() const { return stanza_["query"]; }

std::int64_t Request::number(std::string_view field) const { return numberIn(text(field)); }

void Request::answer(const Xml& reply, std::string_view from) const {
    // A handler can therefore call `answer` as usual without knowing that the request was denied.
    if (!denial_.empty()) return refuseWith(denial_);
    const auto sender = from.empty() ? addressee() : std::string(from);
    // The stanza is copied, because the reply may run after this request is gone. The line is only
    // referred to and has to outlive the delay.
    post_.carry(sender, [&line = line_, stanza = stanza_, payload = reply.markup(), sender] {
        line.answer(stanza, payload, sender);
    });
}

void Request::refuseWith(std::string payload) const {
    post_.carry(addressee(),
                [&line = line_, stanza = stanza_, payload = std::move(payload)] { line.refuse(stanza, payload); });
}

void Request::refuse(std::string_view why) const { refuseWith(refusal(topic(), why)); }

void Request::refuseWithCode(int code, std::string_view why) const {
    refuseWith(Xml("error", why).set("code", std::to_string(code)).markup());
}

// The original stays undenied, so only code that is given the copy is refused.
Request Request::deniedWith(std::string payload) const {
    Request copy = *this;
    copy.denial_ = std::move(payload);
    return copy;
}

std::string refusal(std::string_view topic, std::string_view why) {
    // Two elements in a row without a common root: the error inside a query, and the error alone
    // with the topic as its namespace.
    return query(topic, {{"error", why}}).markup() + Xml("error", why).set("xmlns", topic).markup();
}

}  // namespace practice
