#include "guest.h"

#include <stdexcept>

#include "practice/server.h"
#include "practice/text.h"

namespace {

constexpr double tick = 0.5;
constexpr int most_ticks = 1200;

std::string topicOf(const Element& stanza) {
    if (stanza.name == "message") return "message";
    if (stanza.isReply()) return "reply";
    const auto& space = stanza["query"].space;
    return space.substr(space.rfind(':') + 1);
}

}  // namespace

Guest::Guest(practice::Game& game, std::string user, std::string domain)
    : game_(game), user_(std::move(user)), domain_(std::move(domain)) {
    logIn();
}

void Guest::logIn() {
    line = std::make_unique<RawClient>(game_.server().port());
    reader_ = std::make_unique<practice::StreamReader>();
    line->sayLogin(practice::encodeBase64('\0' + user_ + '\0' + "secret"), domain_);
    reader_->feed(line->hear("</success>"));
    forget();
    ask("game:iq:getgameservertime", field("client_time", "7"));
}

void Guest::comeBack() {
    logIn();
    const auto active = ask("game:iq:activetable")["query"]["table"].text;
    forget();
    ask("game:iq:joinactivetable", field("choice", "yes"), active);
}

void Guest::send(const std::string& space, const std::string& fields, const std::string& to) {
    const bool reads = space == "quobi:game:vcards" && fields.find("<vcard>") == fields.npos;
    line->say("<iq type='" + std::string(reads ? "get" : "set") + "' id='" + std::to_string(++requests_) + "' to='" +
              to + "'><query xmlns='" + space + "'>" + fields + "</query></iq>");
    listen();
}

Element Guest::ask(const std::string& space, const std::string& fields, const std::string& to) {
    send(space, fields, to);
    for (const auto& stanza : stanzas) {
        if (stanza.attribute("id") == std::to_string(requests_)) return stanza;
    }
    throw std::runtime_error("no reply about " + space);
}

Element Guest::tell(const std::string& topic, const std::string& fields) {
    return ask("yarvel:iq:" + topic, fields, table);
}

void Guest::say(const std::string& text) {
    line->say("<message type='chat' to='" + table + "'>" + field("body", text) + "</message>");
    listen();
}

Element Guest::join(const std::string& type, const std::string& game_id) {
    return ask("yarvel:iq:jointable", field("type", type) + field("game_id", game_id));
}

void Guest::answer(const std::string& text, const std::string& question_id) {
    const auto id = question_id.empty() ? game_.question(user_).value().id : question_id;
    tell("answer", field("answer", text) + field("id", id));
}

void Guest::listen() {
    line->say("<iq type='get' id='ping'><query xmlns='google:relay'/></iq>");
    readUpTo("ping");
}

void Guest::readUpTo(const std::string& id) {
    while (true) {
        const auto piece = line->hear("</iq>");
        if (piece.empty()) throw std::runtime_error("the line is gone");
        for (const auto& stanza : reader_->feed(piece)) {
            if (stanza.attribute("id") == id) return;
            if (topicOf(stanza) == "tableinfo") table = stanza.attribute("from");
            stanzas.push_back(stanza);
        }
        if (!reader_->error().empty()) throw std::runtime_error("the server sent no XML: " + piece);
    }
}

Element Guest::await(const std::string& topic) {
    auto read = stanzas.size();
    for (int ticks = 0; ticks < most_ticks; ++ticks) {
        game_.advance(tick);
        listen();
        for (; read < stanzas.size(); ++read) {
            if (topicOf(stanzas[read]) == topic) return stanzas[read]["query"];
        }
    }
    throw std::runtime_error("no push about " + topic);
}

void Guest::awaitState(const std::string& state) {
    for (int ticks = 0; account().table_state != state; ++ticks) {
        if (ticks == most_ticks) throw std::runtime_error("the table never came to " + state);
        game_.advance(tick);
    }
    listen();
}

Element Guest::playToTheEnd(bool rightly, double thinking) {
    std::string answered;
    for (int ticks = 0; ticks < most_ticks && account().table_state != "results"; ++ticks) {
        const auto question = game_.question(user_);
        if (question && question->id != answered) {
            answered = question->id;
            game_.advance(thinking);
            answer(rightly ? question->right : question->wrong, answered);
        }
        game_.advance(tick);
    }
    listen();
    return last("results");
}

std::vector<Element> Guest::all(const std::string& topic) const {
    std::vector<Element> found;
    for (const auto& stanza : stanzas) {
        if (topicOf(stanza) == topic) found.push_back(topic == "message" ? stanza : stanza["query"]);
    }
    return found;
}

Element Guest::last(const std::string& topic) const {
    const auto found = all(topic);
    if (found.empty()) throw std::runtime_error("never heard of " + topic);
    return found.back();
}

std::vector<std::string> Guest::order() const {
    std::vector<std::string> topics;
    for (const auto& stanza : stanzas) topics.push_back(topicOf(stanza));
    return topics;
}

std::string field(const std::string& name, const std::string& text) {
    return "<" + name + ">" + practice::escape(text) + "</" + name + ">";
}

std::vector<Element> each(const Element& parent, const std::string& name) {
    auto found = parent.children;
    std::erase_if(found, [&](const Element& child) { return child.name != name; });
    return found;
}

std::vector<std::string> texts(const std::vector<Element>& elements, const std::string& field) {
    std::vector<std::string> found;
    for (const auto& element : elements) found.push_back(field.empty() ? element.text : element[field].text);
    return found;
}

std::int64_t number(const Element& element) { return std::stoll(element.text); }

std::string refusalOf(const Element& reply) { return reply.attribute("type") == "error" ? reply["error"].text : ""; }

std::int64_t balanceByLedger(const practice::Game& game, const std::string& holder) {
    std::int64_t coins = 0;
    for (const auto& entry : game.ledger()) coins += entry.coins * ((entry.to == holder) - (entry.from == holder));
    return coins;
}

void expectPotsSettled(const practice::Game& game) {
    int tickets = 0;
    for (const auto& entry : game.ledger()) {
        EXPECT_GT(entry.coins, 0);
        if (entry.reason != "ticket") continue;
        ++tickets;
        EXPECT_EQ(balanceByLedger(game, entry.to), 0) << entry.to;
    }
    EXPECT_GT(tickets, 0);
}

Fetched fetch(const std::string& address) {
    const std::string site = "http://127.0.0.1:";
    if (!address.starts_with(site)) throw std::runtime_error("not on this machine: " + address);
    RawClient web(std::stoi(address.substr(site.size())));
    web.say("GET " + address.substr(address.find('/', site.size())) + " HTTP/1.1\r\nHost: here\r\n\r\n");
    const auto head = web.hear("\r\n\r\n");
    Fetched fetched{std::stoi(head.substr(head.find(' '))), web.hearAll()};
    EXPECT_THAT(head, testing::HasSubstr("Content-Length: " + std::to_string(fetched.body.size()) + "\r\n"));
    return fetched;
}
