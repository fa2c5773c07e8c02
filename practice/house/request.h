#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "practice/element.h"
#include "practice/house/account.h"
#include "practice/house/xml.h"

namespace practice {

class Player;
class Post;

// A request of a person, with functions to reply to it. To reply later, keep a copy.
class Request {
public:
    Request(Post& post, Player& line, const Element& stanza, Account& person);

    Account& person() const { return person_; }
    const std::string& topic() const { return content().space; }
    std::string addressee() const { return stanza_.attribute("to"); }
    bool isSet() const { return stanza_.attribute("type") == "set"; }
    const Element& content() const;  // the `query` element
    const std::string& text(std::string_view field) const { return content()[field].text; }
    std::int64_t number(std::string_view field) const;

    Xml reply(Xml::Children fields = {}) const { return query(topic(), fields); }
    // If `from` is empty, the sender is the address to which the request was sent.
    void answer(const Xml& reply, std::string_view from = {}) const;
    void grant(Xml::Children fields = {}) const { answer(reply(fields)); }
    void refuse(std::string_view why) const;
    void refuseWithCode(int code, std::string_view why) const;
    // Returns a copy that replies with this refusal even if its handler accepts the request.
    Request deniedWith(std::string payload) const;

private:
    void refuseWith(std::string payload) const;

    Post& post_;
    Player& line_;
    Element stanza_;
    Account& person_;
    std::string denial_;
};

// Returns the payload of a refusal. It contains the reason twice, because the client looks for it inside the `query` of
// some replies, and next to the `query` of others.
std::string refusal(std::string_view topic, std::string_view why);

// Maps each namespace to the function that handles its requests.
using Routes = std::map<std::string, std::function<void(const Request&)>, std::less<>>;

}  // namespace practice
