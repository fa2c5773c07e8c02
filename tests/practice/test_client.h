#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "practice/game_server.h"
#include "raw_client.h"

using practice::Element;

// A scripted client of the practice server. Each function returns after the client has read everything that the server
// has sent.
class TestClient {
public:
    TestClient(practice::GameServer& game, std::string user, std::string domain = "quiz.test");

    void logIn();  // also logs in again after the connection was lost
    void rejoinTable();

    // Both send a request and return the complete reply. `sendRequest` addresses the game server, and
    // `sendTableRequest` the table that has sent the last description.
    Element sendRequest(const std::string& name_space, const std::string& fields = "",
                        const std::string& to = "game.quiz.example");
    Element sendTableRequest(const std::string& topic, const std::string& fields = "");
    void send(const std::string& name_space, const std::string& fields = "",
              const std::string& to = "game.quiz.example");
    void sendChatMessage(const std::string& text);
    Element join(const std::string& type, const std::string& game_id = "");
    Element acceptInvitation(const Element& invitation);
    void answer(const std::string& text, const std::string& question_id = "");
    void readAll();

    // Advances the clock until the next push with this topic arrives, for ten minutes at most. Returns its `query`.
    Element waitForPush(const std::string& topic);
    void waitForState(const std::string& state);
    // Answers each question after `answer_delay` seconds, until the results arrive. Returns the results.
    Element playToTheEnd(bool answers_correctly, double answer_delay = 1);

    // Returns the `query` elements of all pushes with this topic since the login. The topic is the last part of the
    // namespace.
    std::vector<Element> pushes(const std::string& topic) const;
    Element lastPush(const std::string& topic) const;
    // The topics of all received stanzas, in their order. Replies and chat messages are listed as "reply" and
    // "message".
    std::vector<std::string> receivedTopics() const;
    void clearStanzas() { stanzas.clear(); }

    practice::PlayerInfo account() const { return game_.playerInfo(user_); }
    std::string id() const { return user_ + "@" + domain_; }

    std::string table;
    std::vector<Element> stanzas;
    std::unique_ptr<RawClient> connection;

private:
    void readUpTo(const std::string& id);

    practice::GameServer& game_;
    const std::string user_;
    const std::string domain_;
    std::unique_ptr<practice::StreamReader> reader_;
    int requests_ = 0;
};

constexpr double noon = 1'800'014'400;

std::string makeElement(const std::string& name, const std::string& text);
std::vector<Element> childrenNamed(const Element& parent, const std::string& name);
std::vector<std::string> textsOf(const std::vector<Element>& elements, const std::string& child_name);
std::int64_t toNumber(const Element& element);
std::string errorTextOf(const Element& reply);  // empty if the request was accepted

// Expects that each pot has paid out exactly the coins that were paid into it.
void expectPotsPaidOut(const practice::GameServer& game);
std::int64_t computeLedgerBalance(const practice::GameServer& game, const std::string& holder);

struct HttpResult {
    int status = 0;
    std::string body;
};
HttpResult httpGet(const std::string& url);
