/*
 * Compares the XML that a JoinPublicGameTask sends for several ids and types with the expected
 * text, then feeds it replies and checks the string it returns.
 */
#include "protocol/game/table_requests.h"
#include "message_test.h"

namespace {

using JoinPublicGameRequest = MessageTest;

TEST_F(JoinPublicGameRequest, SendsTheRequestedTableAndReadsWhichTableWasJoined) {
    const auto join = [this](const std::string& id, const std::string& type) {
        auto* request = new game_tasks::JoinPublicGameTask;
        request->JoinPublicGame(buzz::Jid("game.quiz.test"), id, type);
        return sendRequest(request);
    };
    const auto query = [](const std::string& children) {
        return "<query xmlns=\"yarvel:iq:jointable\">" + children + "</query>";
    };
    // The id 12 goes out as a tableid before the type, while ABC follows the type as a game_id.
    EXPECT_EQ(join("12", "").query, query("<tableid>12</tableid><type/>"));
    EXPECT_EQ(join("ABC", "party").query, query("<type>party</type><game_id>ABC</game_id>"));
    EXPECT_EQ(join("", "relearning").query, query("<type>relearning</type>"));
    EXPECT_EQ(join("", "").query, query("<type/>"));

    // The result is the address of the reply, cut at the slash, and it is empty if the reply has
    // no query element.
    EXPECT_EQ(*join("", "quick").replyWithResult("<query xmlns='yarvel:iq:jointable'/>", "12@game.quiz.test/seat"),
              "12@game.quiz.test");
    EXPECT_EQ(*join("", "quick").replyWithResult("", "12@game.quiz.test"), "");
    EXPECT_EQ(*join("", "quick").replyWithError("<error xmlns='yarvel:iq:jointable'>Full</error>"), "Full");
    EXPECT_EQ(*join("", "quick").replyWithError(""), "");
}

}  // namespace
