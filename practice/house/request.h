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

// What a person has asked, and the way back. A copy may be kept to answer later.
class Request {
public:
    Request(Post& post, Player& line, const Element& stanza, Account& person);

    Account& person() const { return person_; }
    const std::string& topic() const { return content().space; }
    std::string addressee() const { return stanza_.attribute("to"); }
    bool isSet() const { return stanza_.attribute("type") == "set"; }
    const Element& content() const;  // its `query`
    const std::string& text(std::string_view field) const { return content()[field].text; }
    std::int64_t number(std::string_view field) const;

    Xml reply(Xml::Children fields = {}) const { return query(topic(), fields); }
    // It comes from the address that was asked, unless another is named.
    void answer(const Xml& reply, std::string_view from = {}) const;
    void grant(Xml::Children fields = {}) const { answer(reply(fields)); }
    void refuse(std::string_view why) const;
    void refuseWithCode(int code, std::string_view why) const;
    // A copy that is refused with this payload when it is granted.
    Request deniedWith(std::string payload) const;

private:
    void refuseWith(std::string payload) const;

    Post& post_;
    Player& line_;
    Element stanza_;
    Account& person_;
    std::string denial_;
};

// The payload of a refusal: some of the client's requests look for the reason beside the query, others in it.
std::string refusal(std::string_view topic, std::string_view why);

// For each namespace the function that answers its requests.
using Routes = std::map<std::string, std::function<void(const Request&)>, std::less<>>;

}  // namespace practice
