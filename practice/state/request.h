#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "practice/element.h"
#include "practice/state/account.h"
#include "practice/state/xml.h"

namespace practice {

class ClientConnection;
class ConnectionRegistry;

// A request of a person, with functions to reply to it. To reply later, keep a copy.
class Request {
public:
    Request(ConnectionRegistry& connections, ClientConnection& connection, const Element& stanza, Account& person);

    Account& person() const { return person_; }
    const std::string& topic() const { return content().namespace_uri; }
    std::string recipient() const { return stanza_.attribute("to"); }
    bool isWriteRequest() const { return stanza_.attribute("type") == "set"; }
    const Element& content() const;  // the `query` element
    const std::string& text(std::string_view field) const { return content()[field].text; }
    std::int64_t number(std::string_view field) const;

    Xml reply(Xml::Children fields = {}) const { return makeQuery(topic(), fields); }
    // If `from` is empty, the sender is the address to which the request was sent.
    void answer(const Xml& reply, std::string_view from = {}) const;
    void accept(Xml::Children fields = {}) const { answer(reply(fields)); }
    void refuse(std::string_view reason) const;
    void refuseWithErrorCode(int code, std::string_view reason) const;
    // Returns a copy that sends this refusal when its handler accepts the request.
    Request copyWithForcedRefusal(std::string refusal_payload) const;

private:
    void sendRefusal(std::string payload) const;

    ConnectionRegistry& connections_;
    ClientConnection& connection_;
    Element stanza_;
    Account& person_;
    std::string forced_refusal_payload_;
};

// Returns the payload of a refusal. It contains the reason twice, because the client looks for it inside the `query` of
// some replies, and next to the `query` of others.
std::string makeRefusalPayload(std::string_view topic, std::string_view reason);

// Maps each namespace to the function that handles its requests.
using RequestHandlers = std::map<std::string, std::function<void(const Request&)>, std::less<>>;

}  // namespace practice
