#include "practice/house/request.h"

#include "practice/player.h"
#include "practice/text.h"

namespace practice {

Request::Request(Player& line, const Element& stanza, Account& person)
    : line_(line), stanza_(stanza), person_(person) {}

const Element& Request::content() const { return stanza_["query"]; }

std::int64_t Request::number(std::string_view field) const { return numberIn(text(field)); }

void Request::answer(const Xml& reply, std::string_view from) const {
    denial_.empty() ? line_.answer(stanza_, reply.markup(), from) : line_.refuse(stanza_, denial_);
}

void Request::refuse(std::string_view why) const { line_.refuse(stanza_, refusal(topic(), why)); }

void Request::refuseWithCode(int code, std::string_view why) const {
    line_.refuse(stanza_, Xml("error", why).set("code", std::to_string(code)).markup());
}

Request Request::deniedWith(std::string payload) const {
    Request copy = *this;
    copy.denial_ = std::move(payload);
    return copy;
}

std::string refusal(std::string_view topic, std::string_view why) {
    return query(topic, {{"error", why}}).markup() + Xml("error", why).set("xmlns", topic).markup();
}

}  // namespace practice
