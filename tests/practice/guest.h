#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "practice/game.h"
#include "raw_client.h"

using practice::Element;

// A scripted client of the practice server. Each function returns after the client has read everything that the server
// has sent.
class Guest {
public:
    Guest(practice::Game& game, std::string user, std::string domain = "quiz.test");

    void logIn();  // also logs in again after the connection was lost
    void comeBack();

    // Both send a request and return the complete reply. `sendRequest` addresses the game server, and
    // `sendTableRequest` the table that has sent the last description.
    Element ask(const std::string& space, const std::string& fields = "", const std::string& to = "game.quiz.example");
    Element tell(const std::string& topic, const std::string& fields = "");
    void send(const std::string& space, const std::string& fields = "", const std::string& to = "game.quiz.example");
    void say(const std::string& text);
    Element join(const std::string& type, const std::string& game_id = "");
    void answer(const std::string& text, const std::string& question_id = "");
    void listen();

    // Advances the clock until the next push with this topic arrives, for ten minutes at most. Returns its `query`.
    Element await(const std::string& topic);
    void awaitState(const std::string& state);
    // Answers each question after `answer_delay` seconds, until the results arrive. Returns the results.
    Element playToTheEnd(bool rightly, double thinking = 1);

    // Returns the `query` elements of all pushes with this topic since the login. The topic is the last part of the
    // namespace.
    std::vector<Element> all(const std::string& topic) const;
    Element last(const std::string& topic) const;
    // The topics of all received stanzas, in their order. Replies and chat messages are listed as "reply" and
    // "message".
    std::vector<std::string> order() const;
    void forget() { stanzas.clear(); }

    practice::Person account() const { return game_.person(user_); }
    std::string id() const { return user_ + "@" + domain_; }

    std::string table;
    std::vector<Element> stanzas;
    std::unique_ptr<RawClient> line;

private:
    void readUpTo(const std::string& id);

    practice::Game& game_;
    const std::string user_;
    const std::string domain_;
    std::unique_ptr<practice::StreamReader> reader_;
    int requests_ = 0;
};

constexpr double noon = 1'800'014'400;

std::string field(const std::string& name, const std::string& text);
std::vector<Element> each(const Element& parent, const std::string& name);
std::vector<std::string> texts(const std::vector<Element>& elements, const std::string& field);
std::int64_t number(const Element& element);
std::string refusalOf(const Element& reply);  // empty if the request was accepted

// Expects that each pot has paid out exactly the coins that were paid into it.
void expectPotsSettled(const practice::Game& game);
std::int64_t balanceByLedger(const practice::Game& game, const std::string& holder);

struct Fetched {
    int status = 0;
    std::string body;
};
Fetched fetch(const std::string& address);
