/*
 * Checks what request and listener tasks have in common: request ids, accepted senders, timeouts,
 * lost connections, acknowledgements, log lines and missing callbacks. EchoTask is a minimal
 * request whose callback results are collected in replies, and SeatUpdateListenerTask serves as
 * the usual listener. Where a test expects that something has no effect, it first waits until the
 * client has worked through its input or has ended its tasks. Without that wait, such a check
 * could pass merely because it ran too early.
 */
#include <optional>
#include <vector>

#include "engine/device/device_log.h"
#include "message_test.h"
#include "protocol/account/content_pushes.h"
#include "protocol/game/result_pushes.h"
#include "protocol/game/table_pushes.h"
#include "protocol/game/table_requests.h"
#include "protocol/store/inventory_pushes.h"
#include "talk/clock.h"

namespace game_tasks {

// A request whose reply has the same type as the reply to JoinPublicGameTask.
class EchoTask : public buzz::XmppNotifierTask<std::string> {
public:
    EchoTask() : XmppNotifierTask("test:echo") {}
    // The pairs become child elements in this order, and the empty text of more gives a
    // self-closing element.
    void Echo(const std::string& text) { MakeQuery(buzz::STR_GET, buzz::JID_EMPTY, {{"text", text}, {"more", ""}}); }

private:
    std::string ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override {
        // Puts the outcome and the text into one string, so that a test can check both at once. A
        // result saying hi becomes "yes hi", and an error becomes "no hi".
        return (ok ? "yes " : "no ") + QueryElement(iq).TextNamed("text");
    }
};

}  // namespace game_tasks

namespace {

using game_tasks::EchoTask;
using game_tasks::SeatUpdateListenerTask;

// The two aliases below are this same class. They only give the tests other suite names.
class MessageTasks : public MessageTest {
protected:
    // Sends an echo request, and records the text that its callback receives.
    practice::Element sendEcho() {
        auto* request = new EchoTask;
        request->callback = [this](bool, std::unique_ptr<std::string> text) { replies.push_back(*text); };
        request->Echo("hello");
        request->Start();
        // Returns the request as the server saw it. Tests take the id from it, since a reply must
        // repeat that id.
        return server.expectStanza("test:echo");
    }
    // Waits until the client has processed everything that the server has sent.
    void waitUntilProcessed() {
        // No listener handles this namespace, but the client still replies to it. Stanzas are
        // handled in order, so once this reply arrives, the earlier ones have been handled too.
        server.expectReply(server.push("<query xmlns='new:thing'/>"));
        world.processMessages();
    }

    std::vector<std::string> replies;
};

using RequestTask = MessageTasks;
using PushListenerTask = MessageTasks;

TEST_F(RequestTask, RequestIdsContainTheClassNameAndASharedCounter) {
    const practice::Element first = sendEcho();
    // Skips the opening iq tag, whose id varies, and compares everything after it.
    EXPECT_EQ(first.source.substr(first.source.find("><")),
              "><query xmlns=\"test:echo\"><text>hello</text><more/></query></iq>");
    const std::string id = first.attribute("id");
    // This is the type's name as encoded by the Itanium C++ ABI, where a length precedes each
    // part: 10 for game_tasks and 8 for EchoTask.
    const std::string name = "N10game_tasks8EchoTaskE";
    ASSERT_TRUE(id.starts_with(name));
    // The counter is shared, so its start depends on the requests made before. The test compares
    // differences only: if this is 7, the join request gets 8 and the next echo gets 9.
    const int number = std::stoi(id.substr(name.size()));

    auto* join = new game_tasks::JoinPublicGameTask;
    join->JoinPublicGame(buzz::Jid("game.quiz.test"), "", "quick");
    join->Start();
    EXPECT_EQ(server.expectStanza("yarvel:iq:jointable").attribute("id"),
              "N10game_tasks18JoinPublicGameTaskE" + std::to_string(number + 1));
    EXPECT_EQ(sendEcho().attribute("id"), name + std::to_string(number + 2));
}

TEST_F(RequestTask, AcceptsRepliesOnlyFromTheServerAndItsTables) {
    // A case without a reply text means that the stanza must be ignored. Replies count from the
    // server, the game domain, a table and the player's own account. Other players, someone at a
    // table and foreign hosts are ignored, and so is a message stanza. A stanza of type set with
    // the right id ends the request as a failure.
    const struct {
        std::string kind, type, from;
        std::optional<std::string> reply;
    } cases[] = {
        {"iq", "result", "", "yes hi"},
        {"iq", "result", "quiz.test", "yes hi"},
        {"iq", "result", "12@game.quiz.test", "yes hi"},
        {"iq", "result", "anna@quiz.test/other", "yes hi"},
        {"iq", "error", "game.quiz.test", "no hi"},
        {"iq", "set", "game.quiz.test", "no hi"},
        {"message", "result", "", {}},
        {"iq", "result", "mallory@quiz.test/phone", {}},
        {"iq", "result", "Mallory@GUEST.quiz.test", {}},
        {"iq", "result", "12@game.quiz.test/mallory", {}},
        {"iq", "result", "evil.test", {}},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.kind + " " + each.type + " " + each.from);
        const std::string from = each.from.empty() ? "" : " from='" + each.from + "'";
        const std::string reply = "<" + each.kind + " type='" + each.type + "' id='" + sendEcho().attribute("id") +
                                  "'" + from + "><query xmlns='test:echo'><text>hi</text></query></" + each.kind + ">";
        // Sent twice with the same id, while at most one entry is expected, so the second copy
        // must have no effect.
        server.send(reply + reply);
        waitUntilProcessed();
        EXPECT_EQ(replies, each.reply ? std::vector{*each.reply} : std::vector<std::string>());
        // All cases share one fixture, so the next one has to start with an empty list.
        replies.clear();
    }
}

TEST_F(RequestTask, ReportsATimeoutOnlyOnceAndIgnoresTheLateReply) {
    // Must exist before the request is sent, so that the request's start and its deadline are
    // measured on the same clock.
    talk_base::ManualClock clock;
    std::vector<buzz::XmppTask*> late;
    // The pointers are just counted and not dereferenced.
    buzz::login_context().on_request_timeout = [&](buzz::XmppTask* request) { late.push_back(request); };
    const practice::Element request = sendEcho();
    // Returns the number of timeouts so far, not the number of new ones.
    const auto poll = [&](int seconds) {
        clock.Advance(seconds * 1000);
        world.pump->PollTasks();
        world.processMessages();
        return late.size();
    };
    // The limit is 30 seconds: nothing at 29, one timeout at 30, and still one at 90.
    EXPECT_EQ(poll(29), 0);
    EXPECT_EQ(poll(1), 1);
    EXPECT_EQ(poll(60), 1);
    server.answer(request);
    waitUntilProcessed();
    EXPECT_TRUE(replies.empty());
}

TEST_F(RequestTask, DoesNotCallTheReplyCallbackAfterALostConnection) {
    const practice::Element request = sendEcho();
    world.pump->DoDisconnect();
    // This request starts when the connection is already gone, whereas the first one was waiting
    // for its reply.
    auto* too_late = new EchoTask;
    too_late->callback = [this](bool, std::unique_ptr<std::string> text) { replies.push_back(*text); };
    too_late->Echo("hello");
    too_late->Start();
    // After both tasks have ended, neither can still call its callback, so the check below is
    // final.
    EXPECT_TRUE(world.waitUntil([this] { return world.pump->AllTasksEnded(); }));
    EXPECT_TRUE(replies.empty());
}

TEST_F(PushListenerTask, ReceivesAndAcknowledgesServerPushesInOrder) {
    std::string left;
    auto* seats = new SeatUpdateListenerTask;
    seats->callback = [&](std::unique_ptr<SeatUpdate> update) { left += update->leave + " "; };
    seats->Start();
    // Puts another element before the query, so the listener has to look beyond the first child.
    const auto push = [](const std::string& attributes, const std::string& who) {
        return "<iq " + attributes + "><other/><query xmlns='yarvel:iq:updateseat'><leave>" + who +
               "</leave></query></iq>";
    };
    // One send carries all stanzas, which fixes their order. The senders of the first four are
    // acceptable, the fifth comes from another player, and the last is not an iq.
    server.send(push("type='set' id='1' from='12@game.quiz.test'", "anna") + push("type='set' id='2'", "ben") +
                push("type='get' id='3'", "cem") + push("type='result' id='4'", "dora") +
                push("type='set' id='5' from='mallory@quiz.test/phone'", "everybody") +
                "<message><query xmlns='yarvel:iq:updateseat'/></message>");
    waitUntilProcessed();
    // The callback also accepts the types get and result. The message stanza has no leave element
    // and would have added a lone space.
    EXPECT_EQ(left, "anna ben cem dora ");
    // The acknowledgement goes back to the sender's address, or has no address if the push had
    // none.
    EXPECT_EQ(server.expectReply("1").source, "<iq type=\"result\" to=\"12@game.quiz.test\" id=\"1\"/>");
    EXPECT_EQ(server.expectReply("2").source, "<iq type=\"result\" id=\"2\"/>");
    EXPECT_EQ(server.expectReply("5").attribute("type"), "error");
    // Only pushes of type set are answered. Looking for the missing replies is meaningful because
    // waitUntilProcessed has already run.
    EXPECT_EQ(server.receivedText().find("id=\"3\""), std::string::npos);
    EXPECT_EQ(server.receivedText().find("id=\"4\""), std::string::npos);
}

TEST_F(PushListenerTask, RejectsPushesFromOtherPlayersAndServers) {
    std::string received;
    auto* money = new game_tasks::PlayerUpdateMoneyListenerTask;
    money->callback = [&](auto) { received += "money "; };
    money->Start();
    auto* seats = new SeatUpdateListenerTask;
    seats->callback = [&](auto) { received += "seat "; };
    seats->Start();
    // The two listeners differ in one case: someone at a table may send a seat update but no money
    // update. An address with an empty name before the @ is refused by both.
    const struct {
        std::string from, received;
    } cases[] = {
        {"", "money seat "},
        {"quiz.test", "money seat "},
        {"anna@quiz.test", "money seat "},
        {"game.quiz.test", "money seat "},
        {"12@game.quiz.test", "money seat "},
        {"12@game.quiz.test/mallory", "seat "},
        {"mallory@quiz.test/phone", ""},
        {"mallory@quiz.test", ""},
        {"evil.test", ""},
        {"game@evil.test", ""},
        {"@game.quiz.test", ""},
    };
    for (const auto& each : cases) {
        server.push("<query xmlns='yarvel:iq:updatemoney'/>", each.from);
        server.push("<query xmlns='yarvel:iq:updateseat'/>", each.from);
        waitUntilProcessed();
        // Takes the text and empties it in one step, so the next case starts afresh.
        EXPECT_EQ(std::exchange(received, ""), each.received) << each.from;
    }
}

TEST_F(PushListenerTask, RejectsDownloadAndOfferPushesSentByPlayers) {
    std::string received;
    auto* files = new game_tasks::ContentDownloadListenerTask;
    files->callback = [&](auto) { received += "files "; };
    files->Start();
    auto* offers = new game_tasks::RelearningGameplayPopupListenerTask;
    offers->callback = [&](auto) { received += "offers "; };
    offers->Start();
    for (const auto* from : {"12@game.quiz.test/mallory", "game.quiz.test"}) {
        // Labels what follows with its sender. In the expected text, nothing stands between the
        // first label and the second.
        received += std::string(from) + ": ";
        server.push("<query xmlns='yarvel:iq:downloadcontent'/>", from);
        server.push("<query xmlns='yarvel:iq:relearninggameplaypopupinfo'/>", from);
        waitUntilProcessed();
    }
    EXPECT_EQ(received, "12@game.quiz.test/mallory: game.quiz.test: files offers ");
}

TEST_F(MessageTasks, LogTheFirstMessageThatTheyIgnoreBecauseOfItsSender) {
    // Must be created before the messages arrive, because the lines are read from it afterwards.
    const engine::LogRecorder log;
    (new SeatUpdateListenerTask)->Start();
    (new game_tasks::PlayerUpdateMoneyListenerTask)->Start();
    // Twenty ignored pushes of the same kind must leave a single line in the log.
    for (int i = 0; i < 20; ++i) server.push("<query xmlns='yarvel:iq:updateseat'/>", "12@tables.test");
    // The address contains a line break and is over 1000 characters long. The log shows the break
    // as a question mark and cuts the address at 200 characters: 11 up to the question mark and
    // 189 times x.
    server.send("<iq type='set' id='1' from='evil.test/&#10;" + std::string(1000, 'x') +
                "'><query xmlns='yarvel:iq:updatemoney'/></iq>");
    server.answer(sendEcho(), "<query xmlns='test:echo'/>", "echo.test");
    waitUntilProcessed();

    std::vector<std::string> lines;
    for (const engine::LogLine& line : log.lines()) {
        // Other lines may be logged meanwhile, so only those about ignored messages are compared.
        if (line.text.starts_with("Ignored ")) lines.push_back(line.text);
    }
    const std::string reason = " from an unexpected address: ";
    EXPECT_EQ(lines,
              (std::vector{"Ignored yarvel:iq:updateseat" + reason + "12@tables.test\n",
                           "Ignored yarvel:iq:updatemoney" + reason + "evil.test/?" + std::string(189, 'x') + "\n",
                           "Ignored test:echo" + reason + "echo.test\n"}));
}

TEST_F(MessageTasks, RequestsAndListenersCanRunWithoutACallback) {
    auto* request = new EchoTask;
    request->Echo("hello");
    request->Start();
    (new SeatUpdateListenerTask)->Start();
    // The push below is handled after this reply, so its acknowledgement also shows that the
    // client got past the reply without a callback.
    server.answer(server.expectStanza("test:echo"));
    server.expectAcknowledgement(server.push("<query xmlns='yarvel:iq:updateseat'/>"));
}

}  // namespace
