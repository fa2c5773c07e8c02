/*
 * Checks how received message stanzas are turned into signals, and how sent ones are written. The
 * practice server pushes raw XML to a logged-in client, whose push task emits one of three
 * signals. The fixture turns each signal into a string for comparison. Sending is checked in the
 * other direction, by the stanza that reaches the server.
 */
#include "client_world.h"
#include "session/chat_tasks.h"

#include <gtest/gtest.h>

namespace {

class Chat : public testing::Test, public sigslot::has_slots<> {
public:
    void onChatMessage(const buzz::Jid& from, const std::string& text, MessageReceivedType type, bool delayed) {
        recordMessage("chat", from, text, std::to_string(static_cast<int>(type)) + (delayed ? " delayed" : ""));
    }
    void onNormalMessage(const buzz::Jid& from, const std::string& body, const std::string& subject) {
        recordMessage("normal", from, body, subject);
    }
    void onStampedMessage(const buzz::Jid& from, const std::string& body, MessageReceivedType type, bool delayed,
                          const std::string& stamp) {
        onChatMessage(from, body, type, delayed);
        recordedMessage += " " + stamp;
    }
    void recordMessage(const std::string& kind, const buzz::Jid& from, const std::string& text,
                       const std::string& details) {
        EXPECT_EQ(from.Str(), "ben@quiz.test/phone");
        // Appends instead of assigning, so a message that is reported twice shows up as a
        // mismatch.
        recordedMessage += kind + " '" + text + "' " + details;
    }

    ClientWorld world;
    // Logs in during construction and therefore has to be declared after the world.
    practice::ClientConnection& server{world.logIn()};
    std::string recordedMessage;
};

TEST_F(Chat, ReportsTheTypeAndDelayOfEachReceivedMessage) {
    // Not deleted here, since the client's task tree owns its tasks.
    auto* const listener = new buzz::MessagePushTask(world.pump->client());
    listener->SignalChatMessage.connect(this, &Chat::onChatMessage);
    listener->SignalNormalMessage.connect(this, &Chat::onNormalMessage);
    listener->SignalStampedMessage.connect(this, &Chat::onStampedMessage);
    listener->Start();

    const std::string late = "<x xmlns='jabber:x:delay' stamp='20260101T10:00:00'/>";
    const std::string reason = "<text xmlns='urn:ietf:params:xml:ns:xmpp-stanzas'>Not found</text>";
    // An empty record means that no signal is expected. For chats the number is the message type:
    // a bot element turns 1 into 5. Only the delayed message without a type attribute also reports
    // its stamp. An error's code, text and body are joined with colons, as in "error:404:Not
    // found:hi", while an error message without an error element counts as a normal chat.
    const struct {
        std::string type, content, expectedRecord;
    } messages[] = {
        {"chat", "<body>hi</body>", "chat 'hi' 1"},
        {"chat", "<body>hi</body><bot/>", "chat 'hi' 5"},
        {"chat", "<body>hi</body>" + late, "chat 'hi' 1 delayed"},
        {"chat", "<subject>s</subject>", ""},
        {"", "<body>hi</body>", "chat 'hi' 1"},
        {"", "<body>hi</body>" + late, "chat 'hi' 1 delayed 20260101T10:00:00"},
        {"normal", "<body>hi</body>", "normal 'hi' "},
        {"normal", "<subject>s</subject>", "normal '' s"},
        {"normal", "", ""},
        {"groupchat", "<body>hi</body>" + late, "chat 'hi' 6 delayed"},
        {"groupchat", "<subject>s</subject>", "chat 's' 7"},
        {"groupchat", "<body>hi</body><subject>s</subject>", "chat 'hi' 8"},
        {"error", "<body>hi</body>", "chat 'hi' 1"},
        {"error", "<body>hi</body><error code='404'>" + reason + "</error>", "chat 'error:404:Not found:hi' 9"},
        {"error", "<error code='404'>gone</error><bot/>", "chat 'error:404:gone' 10"},
        {"error", "<body>x</body><error/>", "chat 'error:errorx' 9"},
    };
    for (const auto& [type, content, expected] : messages) {
        recordedMessage.clear();
        // An empty type leaves the attribute out altogether, which is not the same as sending it
        // empty.
        const std::string attribute = type.empty() ? "" : " type='" + type + "'";
        server.send("<message from='ben@quiz.test/phone'" + attribute + ">" + content + "</message>");
        // Stanzas are handled in order, so the reply to this unrelated query shows that the
        // message before it has been processed. That makes the check reliable even where no signal
        // is expected.
        server.expectReply(server.push("<query xmlns='nobody:listens'/>"));
        EXPECT_EQ(recordedMessage, expected) << type << content;
    }
}

TEST_F(Chat, EscapesXmlCharactersInSentMessages) {
    auto* const message = new buzz::MessageOutTask(world.pump->client());
    EXPECT_EQ(message->Send(buzz::Jid("ben@quiz.test"), "1 < 2"), buzz::RESULT_OK);
    message->Start();
    // A task carries one message. Once it has started, a further Send is refused and the text for
    // ben stays unchanged.
    EXPECT_EQ(message->Send(buzz::Jid("eva@quiz.test"), "3"), buzz::RESULT_BAD_STATE);
    EXPECT_EQ(server.expectStanza("message").source,
              R"(<message to="ben@quiz.test" type="chat"><body>1 &lt; 2</body></message>)");
}

}  // namespace
