/*
 * Plays a client against a practice server whose clock moves only when the client or a test
 * advances it. Each request is followed by a ping, and all that arrives before the ping's answer
 * is parsed into `stanzas`, while each `tableinfo` also updates `table`. The waiting functions
 * repeat this between small steps of the clock, and the lookup functions then search `stanzas`,
 * which every login empties. The free functions build and search XML, check the coin ledger and
 * fetch pages over HTTP.
 */
#include "test_client.h"

#include <stdexcept>

#include "practice/server.h"
#include "practice/text.h"

namespace {

constexpr double tick = 0.5;
// 1200 ticks of 0.5 seconds make 600 seconds, the ten minutes promised in the header.
constexpr int max_ticks = 1200;
constexpr double longest_reply_delay = 0.1;  // with ServerVariant::replies_after_pushes

std::string topicOf(const Element& stanza) {
    if (stanza.name == "message") return "message";
    if (stanza.isReply()) return "reply";
    const auto& name_space = stanza["query"].namespace_uri;
    // The namespace "yarvel:iq:updatemoney" gives "updatemoney". Without a colon `rfind` returns
    // `npos`, which plus 1 is 0, so the whole namespace is the topic.
    return name_space.substr(name_space.rfind(':') + 1);
}

}  // namespace

TestClient::TestClient(practice::GameServer& game, std::string user, std::string domain)
    : game_(game), user_(std::move(user)), domain_(std::move(domain)) {
    logIn();
}

// The connection and the parser are replaced together, since a parser that has seen the old stream
// cannot continue with a new one. `requests_` and `table` keep their values, so request ids stay
// unique across logins.
void TestClient::logIn() {
    connection = std::make_unique<RawClient>(game_.server().port());
    reader_ = std::make_unique<practice::StreamReader>();
    connection->sendLogin(practice::encodeBase64('\0' + user_ + '\0' + "secret"), domain_);
    reader_->parseChunk(connection->readUntil("</success>"));
    clearStanzas();
    sendRequest("game:iq:getgameservertime", makeElement("client_time", "7"));
}

void TestClient::rejoinTable() {
    logIn();
    const auto active = sendRequest("game:iq:activetable")["query"]["table"].text;
    // Removes what the login and the query brought in, so that the first `tableinfo` found
    // afterwards comes from the rejoining.
    clearStanzas();
    sendRequest("game:iq:joinactivetable", makeElement("choice", "yes"), active);
}

void TestClient::send(const std::string& name_space, const std::string& fields, const std::string& to) {
    // Only a vcard query without a `<vcard>` field is sent as "get"; every other request is a
    // "set". The fields go into the XML unescaped, so callers should build them with
    // `makeElement`.
    const bool reads = name_space == "quobi:game:vcards" && fields.find("<vcard>") == fields.npos;
    connection->sendText("<iq type='" + std::string(reads ? "get" : "set") + "' id='" + std::to_string(++requests_) +
                         "' to='" + to + "'><query xmlns='" + name_space + "'>" + fields + "</query></iq>");
    readAll();
}

Element TestClient::sendRequest(const std::string& name_space, const std::string& fields, const std::string& to) {
    send(name_space, fields, to);
    // The first pass finds a reply that came at once and leaves the clock alone. Only if there is
    // none does the clock move by 0.1 seconds for a second look, which is enough for replies that
    // follow their pushes.
    for (int attempt = 0; attempt < 2; ++attempt) {
        for (const auto& stanza : stanzas) {
            if (stanza.attribute("id") == std::to_string(requests_)) return stanza;
        }
        game_.advanceClock(longest_reply_delay);
        readAll();
    }
    throw std::runtime_error("no reply to the request " + name_space);
}

Element TestClient::sendTableRequest(const std::string& topic, const std::string& fields) {
    return sendRequest("yarvel:iq:" + topic, fields, table);
}

void TestClient::sendChatMessage(const std::string& text) {
    connection->sendText("<message type='chat' to='" + table + "'>" + makeElement("body", text) + "</message>");
    readAll();
}

Element TestClient::join(const std::string& type, const std::string& game_id) {
    return sendRequest("yarvel:iq:jointable", makeElement("type", type) + makeElement("game_id", game_id));
}

Element TestClient::acceptInvitation(const Element& invitation) {
    return sendRequest("yarvel:iq:invitereply",
                       makeElement("accept", "yes") + makeElement("invitedfrom", invitation["sender"].text) +
                           makeElement("table_invite_password", invitation["table_invite_password"].text),
                       invitation["table_id"].text);
}

void TestClient::answer(const std::string& text, const std::string& question_id) {
    // Without an id there must be a current question for this user.
    const auto id = question_id.empty() ? game_.currentQuestion(user_).value().id : question_id;
    sendTableRequest("answer", makeElement("answer", text) + makeElement("id", id));
}

// The answer to the ping marks the end of what the server sent before it. Its id cannot collide
// with those of requests, which are numbers.
void TestClient::readAll() {
    connection->sendText("<iq type='get' id='ping'><query xmlns='google:relay'/></iq>");
    readUpTo("ping");
}

void TestClient::readUpTo(const std::string& id) {
    while (true) {
        const auto piece = connection->readUntil("</iq>");
        if (piece.empty()) throw std::runtime_error("the connection was closed");
        for (const auto& stanza : reader_->parseChunk(piece)) {
            // Returns before storing the ping's answer, so `receivedTopics` never lists it.
            if (stanza.attribute("id") == id) return;
            if (topicOf(stanza) == "tableinfo") table = stanza.attribute("from");
            stanzas.push_back(stanza);
        }
        if (!reader_->error().empty()) throw std::runtime_error("the server sent invalid XML: " + piece);
    }
}

Element TestClient::waitForPush(const std::string& topic) {
    // Only stanzas read from here on count, and the clock moves at least one tick. If two pushes
    // with the same topic arrive in one tick, the first is returned and a second call does not
    // find the other; use `pushes` for that.
    auto read = stanzas.size();
    for (int ticks = 0; ticks < max_ticks; ++ticks) {
        game_.advanceClock(tick);
        readAll();
        for (; read < stanzas.size(); ++read) {
            if (topicOf(stanzas[read]) == topic) return stanzas[read]["query"];
        }
    }
    throw std::runtime_error("no push with the topic " + topic);
}

void TestClient::waitForState(const std::string& state) {
    // Watches the state on the server, so nothing is read until it is reached. If the table is
    // already in this state, the clock does not move.
    for (int ticks = 0; account().table_state != state; ++ticks) {
        if (ticks == max_ticks) throw std::runtime_error("the table did not reach the state " + state);
        game_.advanceClock(tick);
    }
    readAll();
}

Element TestClient::playToTheEnd(bool answers_correctly, double answer_delay) {
    std::string answered;
    // If the table still shows the results of an earlier game, the loop is skipped and the last
    // results received are returned, so a new round must have begun before the call.
    for (int ticks = 0; ticks < max_ticks && account().table_state != "results"; ++ticks) {
        const auto question = game_.currentQuestion(user_);
        // The same question stays current over several ticks; remembering its id keeps it from
        // being answered twice.
        if (question && question->id != answered) {
            answered = question->id;
            game_.advanceClock(answer_delay);
            answer(answers_correctly ? question->right_answer : question->wrong_answer, answered);
        }
        game_.advanceClock(tick);
    }
    readAll();
    return lastPush("results");
}

std::vector<Element> TestClient::pushes(const std::string& topic) const {
    std::vector<Element> found;
    for (const auto& stanza : stanzas) {
        // Chat messages have no `query`, so they are returned whole.
        if (topicOf(stanza) == topic) found.push_back(topic == "message" ? stanza : stanza["query"]);
    }
    return found;
}

Element TestClient::lastPush(const std::string& topic) const {
    const auto found = pushes(topic);
    if (found.empty()) throw std::runtime_error("no push was received with the topic " + topic);
    return found.back();
}

std::vector<std::string> TestClient::receivedTopics() const {
    std::vector<std::string> topics;
    for (const auto& stanza : stanzas) topics.push_back(topicOf(stanza));
    return topics;
}

std::string makeElement(const std::string& name, const std::string& text) {
    // The text is escaped but the name is not. Nested elements must therefore be joined as strings
    // and not passed as the text.
    return "<" + name + ">" + practice::escapeXml(text) + "</" + name + ">";
}

std::vector<Element> childrenNamed(const Element& parent, const std::string& name) {
    auto found = parent.children;
    std::erase_if(found, [&](const Element& child) { return child.name != name; });
    return found;
}

std::vector<std::string> textsOf(const std::vector<Element>& elements, const std::string& child_name) {
    std::vector<std::string> found;
    // An empty `child_name` selects the text of the element itself.
    for (const auto& element : elements) found.push_back(child_name.empty() ? element.text : element[child_name].text);
    return found;
}

std::int64_t toNumber(const Element& element) { return std::stoll(element.text); }

std::string errorTextOf(const Element& reply) { return reply.attribute("type") == "error" ? reply["error"].text : ""; }

std::int64_t computeLedgerBalance(const practice::GameServer& game, const std::string& holder) {
    std::int64_t coins = 0;
    // The difference of the two comparisons is 1 for coins received, -1 for coins spent and 0
    // otherwise. A pot that takes in two tickets of 50 and pays a prize of 100 ends at 50 + 50 -
    // 100 = 0.
    for (const auto& entry : game.ledger()) coins += entry.coins * ((entry.to == holder) - (entry.from == holder));
    return coins;
}

void expectPotsPaidOut(const practice::GameServer& game) {
    int tickets = 0;
    for (const auto& entry : game.ledger()) {
        EXPECT_GT(entry.coins, 0);
        if (entry.reason != "ticket") continue;
        ++tickets;
        EXPECT_EQ(computeLedgerBalance(game, entry.to), 0) << entry.to;
    }
    // Without this, a ledger with no tickets would pass unnoticed.
    EXPECT_GT(tickets, 0);
}

HttpResult httpGet(const std::string& url) {
    const std::string site = "http://127.0.0.1:";
    if (!url.starts_with(site)) throw std::runtime_error("the URL does not belong to this machine: " + url);
    // `stoi` stops at the first character that is not a digit, so "8080/page" gives the port 8080.
    // The URL needs a path, because `substr` throws if no slash follows the port.
    RawClient web(std::stoi(url.substr(site.size())));
    web.sendText("GET " + url.substr(url.find('/', site.size())) + " HTTP/1.1\r\nHost: here\r\n\r\n");
    const auto head = web.readUntil("\r\n\r\n");
    // In "HTTP/1.1 200 OK" the text from the first space on is " 200 OK", and `stoi` skips the
    // space and reads 200.
    HttpResult fetched{std::stoi(head.substr(head.find(' '))), web.readToEnd()};
    EXPECT_THAT(head, testing::HasSubstr("Content-Length: " + std::to_string(fetched.body.size()) + "\r\n"));
    return fetched;
}
