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

// What a client said of itself when it logged in.
struct Login {
    std::string user, password, domain, resource, version, platform, language;
};

// One client's connection, as the server sees it: what it said, and what it is told. Owned by the server,
// which keeps it to its own end, so a test may still ask when the connection is long gone. Any thread may
// use it; what it is told leaves in the order of the calls. The expect functions wait, and throw Unheard.
class Player {
public:
    explicit Player(Exchange& exchange) : exchange_(exchange) {}

    // --- What it says

    Login login();
    // The oldest stanza about the topic (see Element::isAbout) that no expect has returned yet.
    Element expect(std::string_view topic);
    // The answer to a push, of either kind.
    Element expectReply(std::string_view id);
    void expectAcknowledgement(std::string_view id);
    // The end of the connection, whoever ended it.
    void expectGone();
    // Until it has read all that it was told, or is gone. Neither the question nor the answer counts as heard.
    void catchUp();

    // Up to now, without waiting. To see that something was never said, await the acknowledgement of a push first.
    std::vector<Element> heard(std::string_view topic) const;
    std::string text() const;  // every byte, in the clear
    std::string jid() const;   // empty until its login is accepted
    bool encrypted() const;
    bool gone() const;
    bool saidGoodbye() const;  // it closed its stream before it went
    void forget();             // all that it has said, but its login

    // --- What it is told

    // An iq of type "result", or "error", with the payload; from the address that was asked unless another is given.
    void answer(const Element& request, std::string_view payload = "", std::string_view from = "");
    void refuse(const Element& request, std::string_view payload = "", std::string_view from = "");
    // An iq of type "set" with the payload. Returns its id, for expectAcknowledgement.
    std::string push(std::string_view payload, std::string_view from = "");
    // Any text, well formed or not.
    void send(std::string_view text);

    // The login's answers. Each opens the stream first if nothing has opened it.
    void openStream(std::string_view header = "");          // an ordinary header when none is given
    void acceptLogin(std::optional<std::string> jid = {});  // a full JID of its own choice; "" sends none
    void refuseLogin(std::string_view condition = "not-authorized");

    // --- How it ends

    void endStream();
    void endWithError(std::string_view condition, std::string_view text = "");
    void drop();  // the connection closes without a word
    void reset();
    void dropAfter(std::size_t bytes);  // once so many more bytes are out, in the middle of a word or a handshake
    void fallSilent();                  // stays connected and hears, but says nothing more, not even for a rule

private:
    friend class Server;
    using Order = std::function<void(Line&)>;

    // The server's thread.
    std::vector<Element> hear(std::string_view text, bool encrypted);
    std::vector<Order> takeOrders();
    void setGone();

    void tell(Order order);
    void openUnlessOpen();
    void reply(const Element& request, std::string_view type, std::string_view payload, std::string_view from);
    // As long as `ready` may still come true, that is, while the connection stands.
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

    // Under the exchange's lock.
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

// One line for a log: the stanza as it came, but of a login only who it is.
std::string describe(const Element& stanza);

}  // namespace practice
