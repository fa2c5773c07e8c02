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

// A scripted client of the game. After each of its steps it has read all that the server had to say.
class Guest {
public:
    Guest(practice::Game& game, std::string user, std::string domain = "quiz.test");

    void logIn();  // again, after a cut line
    void comeBack();

    // Both return the whole reply: `ask` that of the game server, `tell` that of the table that spoke last.
    Element ask(const std::string& space, const std::string& fields = "", const std::string& to = "game.quiz.example");
    Element tell(const std::string& topic, const std::string& fields = "");
    void send(const std::string& space, const std::string& fields = "", const std::string& to = "game.quiz.example");
    void say(const std::string& text);
    Element join(const std::string& type, const std::string& game_id = "");
    void answer(const std::string& text, const std::string& question_id = "");
    void listen();

    // Moves the clock, for ten minutes at most, and returns the `query` of the next push about the topic.
    Element await(const std::string& topic);
    void awaitState(const std::string& state);
    // Answers each question that opens after so long, until the results come.
    Element playToTheEnd(bool rightly, double thinking = 1);

    // The `query` of pushes since the login, by the end of their namespace.
    std::vector<Element> all(const std::string& topic) const;
    Element last(const std::string& topic) const;
    std::vector<std::string> order() const;  // of all that came: topics, "reply" and "message"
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
std::string refusalOf(const Element& reply);  // empty when it was granted

// Every pot has paid out just what it took in.
void expectPotsSettled(const practice::Game& game);
std::int64_t balanceByLedger(const practice::Game& game, const std::string& holder);

struct Fetched {
    int status = 0;
    std::string body;
};
Fetched fetch(const std::string& address);
