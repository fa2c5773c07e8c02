#pragma once

#include <atomic>
#include <deque>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "practice/element.h"
#include "practice/exchange.h"
#include "practice/line.h"

namespace practice {

// The data that a client sends to log in.
struct Login {
    std::string user, password, domain, resource, version, platform, language;
};

// The connection to one client. Records the stanzas that the client sends, and sends replies and other messages in the
// order of the calls. The server keeps this object until the server is destroyed, so a test can also examine a closed
// connection. All functions can be called on any thread. The expect functions wait, and throw ExpectationFailure after
// a timeout.
class Player {
public:
    explicit Player(Exchange& exchange) : exchange_(exchange) {}

    // --- Messages from the client

    Login login();
    // Returns the oldest stanza with this topic that no expect function has returned yet. See Element::hasTopic().
    Element expect(std::string_view topic);
    // Returns the client's reply to a push, either a result or an error.
    Element expectReply(std::string_view id);
    void expectAcknowledgement(std::string_view id);
    // Waits until the connection is closed, either by the client or by the server.
    void expectGone();
    // Waits until the client has read everything that was sent to it, or has disconnected. To find out, pings the
    // client. The reply to the ping does not appear in receivedStanzas().
    void catchUp();

    // Returns the stanzas received so far, without waiting. To check that the client has not sent a stanza, first push
    // something and wait for the acknowledgement. Everything that the client sent earlier has then arrived.
    std::vector<Element> heard(std::string_view topic) const;
    std::string text() const;  // all received data, decrypted
    std::string jid() const;   // empty until the login is accepted
    bool encrypted() const;
    bool gone() const;
    bool saidGoodbye() const;
    void forget();  // Keeps the login stanza.

    // --- Messages to the client

    // answer() sends a reply of type "result", and refuse() a reply of type "error". If `from` is empty, the reply
    // comes from the address to which the client sent the request.
    void answer(const Element& request, std::string_view payload = "", std::string_view from = "");
    void refuse(const Element& request, std::string_view payload = "", std::string_view from = "");
    // Sends an iq of type "set" with this payload. Returns the id that expectAcknowledgement() needs.
    std::string push(std::string_view payload, std::string_view from = "");
    // Sends any text, even if it is not well-formed XML.
    void send(std::string_view text);

    // acceptLogin() and refuseLogin() call openStream() first if the stream is not open yet.
    void openStream(std::string_view header = "");  // An empty text means the standard header.
    // If `jid` is nullopt, creates a full JID from the login data. If `jid` is empty, the reply contains no JID.
    void acceptLogin(std::optional<std::string> jid = {});
    void refuseLogin(std::string_view condition = "not-authorized");

    // --- Ending the connection

    void endStream();
    void endWithError(std::string_view condition, std::string_view text = "");
    void drop();  // Does not end the XMPP stream first.
    void reset();
    // Closes the connection after the server has sent this number of further bytes, even within a message or a TLS
    // handshake.
    void dropAfter(std::size_t bytes);
    // Keeps the connection open and continues to read from the client, but sends nothing more.
    void fallSilent();

private:
    friend class Server;
    using Order = std::function<void(Line&)>;

    // Called on the server's thread.
    std::vector<Element> hear(std::string_view text, bool encrypted);
    std::vector<Order> takeOrders();
    void setGone();

    void tell(Order order);
    void openUnlessOpen();
    void reply(const Element& request, std::string_view type, std::string_view payload, std::string_view from);
    // Waits until `condition` returns true. Throws ExpectationFailure after the timeout, or if the connection is closed
    // first.
    void await(Exchange::Lock& lock, std::string_view what, const std::function<bool()>& ready);
    Element take(std::string_view what, const std::function<bool(const Element&)>& wanted);
    std::string transcript() const;

    struct Heard {
        Element stanza;
        bool taken = false;
    };

    Exchange& exchange_;
    std::atomic<int> pushes_ = 0;
    std::atomic<bool> stream_opened_ = false;

    // Protected by the mutex of `thread_sync_`.
    StreamReader reader_;
    std::deque<Heard> heard_;
    std::vector<Order> orders_;
    std::string jid_;
    int catch_ups_open_ = 0;
    bool silent_ = false;
    bool logged_in_ = false;
    bool encrypted_ = false;
    bool gone_ = false;
    bool handed_out_ = false;
};

// Returns the XML text of a stanza for the log. For a login, returns a description without the password.
std::string describe(const Element& stanza);

}  // namespace practice
