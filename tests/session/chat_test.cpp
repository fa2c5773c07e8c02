#include "client_world.h"
#include "session/chat_tasks.h"

#include <gtest/gtest.h>

namespace {

class Chat : public testing::Test, public sigslot::has_slots<> {
public:
    void hearChat(const buzz::Jid& from, const std::string& text, MessageReceivedType type, bool delayed) {
        note("chat", from, text, std::to_string(static_cast<int>(type)) + (delayed ? " delayed" : ""));
    }
    void hearNormal(const buzz::Jid& from, const std::string& body, const std::string& subject) {
        note("normal", from, body, subject);
    }
    void hearStamped(const buzz::Jid& from, const std::string& body, MessageReceivedType type, bool delayed,
                     const std::string& stamp) {
        hearChat(from, body, type, delayed);
        heard += " " + stamp;
    }
    void note(const std::string& kind, const buzz::Jid& from, const std::string& text, const std::string& more) {
        EXPECT_EQ(from.Str(), "ben@quiz.test/phone");
        heard += kind + " '" + text + "' " + more;
    }

    ClientWorld world;
    practice::Player& server{world.logIn()};
    std::string heard;
};

TEST_F(Chat, Hears) {
    auto* const listener = new buzz::MessagePushTask(world.pump->client());
    listener->SignalChatMessage.connect(this, &Chat::hearChat);
    listener->SignalNormalMessage.connect(this, &Chat::hearNormal);
    listener->SignalStampedMessage.connect(this, &Chat::hearStamped);
    listener->Start();

    const std::string late = "<x xmlns='jabber:x:delay' stamp='20260101T10:00:00'/>";
    const std::string reason = "<text xmlns='urn:ietf:params:xml:ns:xmpp-stanzas'>Not found</text>";
    const struct {
        std::string type, content, heard;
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
        heard.clear();
        const std::string attribute = type.empty() ? "" : " type='" + type + "'";
        server.send("<message from='ben@quiz.test/phone'" + attribute + ">" + content + "</message>");
        server.expectReply(server.push("<query xmlns='nobody:listens'/>"));
        EXPECT_EQ(heard, expected) << type << content;
    }
}

TEST_F(Chat, Sends) {
    auto* const message = new buzz::MessageOutTask(world.pump->client());
    EXPECT_EQ(message->Send(buzz::Jid("ben@quiz.test"), "1 < 2"), buzz::RESULT_OK);
    message->Start();
    EXPECT_EQ(message->Send(buzz::Jid("eva@quiz.test"), "3"), buzz::RESULT_BAD_STATE);
    EXPECT_EQ(server.expect("message").source,
              R"(<message to="ben@quiz.test" type="chat"><body>1 &lt; 2</body></message>)");
}

}  // namespace
