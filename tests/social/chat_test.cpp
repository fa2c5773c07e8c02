/*
 * Plays a member of a party who uses the chat panel, and checks both what the panel shows and what
 * the practice server receives. Outgoing texts are typed or picked from the predefined messages
 * and then read back from the server's message stanzas. Incoming ones come from a second client,
 * or are signalled directly on the session when no other player is needed. Every test starts in a
 * party with the panel open, so a test that closes it has to open it again before it types.
 */
#include "controller/social/chat.h"
#include "controller/base/current_table.h"
#include "controller/overlays/panels.h"
#include "practice/test_client.h"
#include "social/chat_layer.h"
#include "social_test.h"
#include "table/yarvel_game.h"

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

namespace {

class Chat : public SocialTest {
protected:
    void SetUp() override {
        SocialTest::SetUp();
        // The party comes first, since the chat button is tapped right after it.
        joinParty();
        world.tap("chatbtn.png");
        ASSERT_TRUE(isOpen(PanelKind::Chat));
    }

    void typeMessage(const std::string& text) {
        world.tap("chat_inputbox.png");
        world.type(text);
    }
    void sendMessage(const std::string& text) {
        typeMessage(text);
        world.tap("SEND");
    }
    // Returns the bodies in the order in which the server got them, so tests can compare the whole
    // list and notice an extra message.
    std::vector<std::string> sentMessages() {
        std::vector<std::string> bodies;
        for (const auto& message : gameServer().receivedStanzas("message")) bodies.push_back(message["body"].text);
        return bodies;
    }
    // Valid only while the panel is on the stage, as the result of the search is used unchecked.
    static ChatLayer& panel() { return *on_screen::findNode<ChatLayer>(); }
};

// Ben's client reads only when the test calls it. So `world.processUntilIdle()` cannot be used while Ben is connected.
TEST_F(Chat, PlayersOfAPartyCanExchangeMessages) {
    savePicture("chat-empty");
    // Typed before Ben joins, so this also checks that his arrival does not clear the unsent text.
    typeMessage("Ready, Ben?");
    TestClient ben(gameServer(), "ben");
    ben.join("party", "1111");
    ASSERT_TRUE(
        world.waitUntil([&] { return game().table().currentGame()->getPlayerInfoForId(ben.account().id) != nullptr; }));

    // Goes to the stage directly and then waits for a condition, which works while Ben is not
    // reading.
    world.stage().tap(engine::TestStage::centerOf(*on_screen::findText("SEND")));
    ASSERT_TRUE(world.waitUntil([this] { return !sentMessages().empty(); }));
    ben.readAll();
    EXPECT_EQ(ben.stanzas.back()["body"].text, "Ready, Ben?");
    // Sending empties the input field.
    EXPECT_EQ(game().chat().getChatLayerText(), "");

    ben.sendChatMessage("Always!");
    ASSERT_TRUE(world.waitUntil([this] { return world.shows("Always!"); }));
    // The two bubble pictures tell the player's own messages from those of others.
    EXPECT_TRUE(findInRow("Ready, Ben?", "chat_ybubble.png") && findInRow("Always!", "chat_wbubble.png"));
}

TEST_F(Chat, ShowsMessagesReceivedWhileClosedAndFitsTextsIntoBubbles) {
    // Raises the session's signal for a received message, so no second client has to be connected.
    const auto hear = [this](const std::string& text) {
        world.session().SignalMessageReceived(buzz::Jid("pixel@bot.quiz.example"), text, MessageReceivedType::Chat,
                                              false);
    };
    sendMessage("Hi");
    hear("Привет! 你好 مرحبا 🎉");
    hear(std::string(60, 'W'));
    sendMessage("I have been reading the whole atlas since yesterday, so beware of me");
    savePicture("chat-few");
    // These are only the beginnings of the two long messages, enough to find them. Each bubble
    // must be narrower and lower than its row, or it would run into its neighbours.
    for (const char* text : {"WWW", "I have been"}) {
        const engine::Node& bubble = *on_screen::findText(text)->parent();
        EXPECT_LT(bubble.bounds().right(), findRow(text)->width());
        EXPECT_LT(bubble.height(), findRow(text)->height());
    }

    world.tap("gp_crossbtn.png");
    // The panel is closed now. The message must be kept and appear with the older ones when the
    // panel opens again.
    hear("Gone already?");
    world.tap("chatbtn.png");
    world.step();
    EXPECT_TRUE(world.shows("Gone already?") && world.shows("Hi"));
}

TEST_F(Chat, HugeMessageFitsOnTheScreen) {
    // One text is extremely wide, the other has 5000 line breaks. The first four characters are
    // enough to find the row, which must stay lower than the visible list.
    for (const std::string& flood : {std::string(60000, 'W'), "tall" + std::string(5000, '\n') + "story"}) {
        world.session().SignalMessageReceived(buzz::Jid("pixel@bot.quiz.example"), flood, MessageReceivedType::Chat,
                                              false);
        world.step();
        const engine::ListRow* row = findRow(flood.substr(0, 4));
        ASSERT_TRUE(row);
        EXPECT_LT(row->height(), on_screen::findNode<engine::ListView>()->height());
    }
    savePicture("chat-flood");
}

TEST_F(Chat, TitleShowsTheNewNameOfARenamedParty) {
    // Closes the panel before the change arrives, so it must be open when this is called. The
    // title is checked after reopening.
    const auto rename = [this](const std::string& fields) {
        world.tap("gp_crossbtn.png");
        gameServer().push("yarvel:iq:broadcast:setpartyconfig", fields);
        world.processUntilIdle();
    };
    rename("<party_name>Night Owls</party_name>");
    world.tap("chatbtn.png");
    EXPECT_TRUE(world.shows("Night Owls's Party"));
    // A change that does not mention the name must leave the old one in place.
    rename("<near_by>true</near_by>");
    world.tap("chatbtn.png");
    EXPECT_TRUE(world.shows("Night Owls's Party"));

    rename("<party_name>false</party_name>");
    EXPECT_FALSE(world.shows("false")) << "the server sends this if the party has no name";
    world.tap("chatbtn.png");
    EXPECT_TRUE(world.shows("PARTY"));
}

TEST_F(Chat, SendsNoBlankMessagesAndTruncatesLongMessages) {
    // Blank text is cleared from the field but never reaches the server, as the list below shows.
    sendMessage("    ");
    EXPECT_EQ(game().chat().getChatLayerText(), "");
    // 78 characters are the longest text that is sent unchanged. Of 100 characters, 76 are kept
    // and two dots are added, which makes 78 again.
    sendMessage(std::string(78, 'a'));
    sendMessage(std::string(100, 'b'));
    typeMessage("by the key");
    world.stage().pressReturn();
    world.processUntilIdle();
    typeMessage("on leaving");
    // Leaving with the back key still sends the typed text, closes the panel and must release the
    // keyboard.
    world.pressBack();
    EXPECT_THAT(sentMessages(),
                ElementsAre(std::string(78, 'a'), std::string(76, 'b') + "..", "by the key", "on leaving"));
    EXPECT_FALSE(isOpen(PanelKind::Chat));
    EXPECT_FALSE(engine::director().input().textInputTarget()) << "the keyboard is still up";
}

TEST_F(Chat, KeepsOnlyTheLatestHundredMessages) {
    std::vector<GameMessageStruct> messages;
    for (int number = 1; number <= 1000; ++number) {
        // The brackets make each number unique; without them a search for 1 would also match 10 or
        // 1000.
        messages.push_back({.sender = "pixel@bot.quiz.example", .content = "<" + std::to_string(number) + ">"});
    }
    panel().setList(messages);
    sendMessage("mine");
    savePicture("chat-full");
    EXPECT_TRUE(world.shows("mine") && world.shows("<1000>"));
    // The new message is one of the hundred, which leaves room for 99 older ones: 902 to 1000. So
    // 901 is the first to be dropped.
    EXPECT_FALSE(on_screen::scrollTo("<901>"));
    EXPECT_TRUE(on_screen::scrollTo("<902>"));
}

TEST_F(Chat, SendsSeveralPredefinedTextsAsOneMessage) {
    typeMessage("typed before");
    world.tap("chat_addpdm.png");
    savePicture("chat-picker");
    world.tap("Well done!");
    world.tap("Thanks, bye!");
    world.tap("SEND");
    // Each picked text is added with a space before it, and the picks replace what was typed
    // earlier.
    EXPECT_THAT(sentMessages(), ElementsAre(" Well done! Thanks, bye!"));
    EXPECT_FALSE(world.shows("BUILT IN MESSAGES"));

    world.tap("chat_addpdm.png");
    world.tap("Thanks, bye!");
    // Only the new pick is in the field, so sending has cleared the earlier ones.
    EXPECT_EQ(game().chat().getChatLayerText(), " Thanks, bye!");
}

// After ADD A MESSAGE the player picks an existing text instead of typing. SEND must then send the
// pick and not save a new message.
TEST_F(Chat, PredefinedMessageIsSentEvenIfThePlayerHasStartedToAddAnother) {
    for (const char* target : {"chat_addpdm.png", "ADD A MESSAGE", "Well done!", "SEND"}) world.tap(target);
    EXPECT_THAT(sentMessages(), ElementsAre(" Well done!"));
}

TEST_F(Chat, PlayerCanTypeAgainAfterClosingTheListOfPredefinedMessages) {
    // The cross, the back key and a tap beside the list. Each may close only the list, not the
    // chat panel.
    const std::function<void()> ways[] = {[this] { world.tap("chat_pdmcrossbtn.png"); }, [this] { world.pressBack(); },
                                          [this] {
                                              world.tapAt({600, 500});
                                          }};
    for (const auto& leave : ways) {
        world.tap("chat_addpdm.png");
        world.tap("ADD A MESSAGE");
        leave();
        EXPECT_FALSE(world.shows("BUILT IN MESSAGES"));
        ASSERT_TRUE(isOpen(PanelKind::Chat) && world.shows("chat_addpdm.png"));
        // An ordinary word must be sent as a message; if the abandoned entry were still active, it
        // would be saved as a predefined one.
        sendMessage("word");
    }
    world.tap("chat_addpdm.png");
    world.tap("Well done!");
    world.tap("SEND");
    EXPECT_THAT(sentMessages(), ElementsAre("word", "word", "word", " Well done!"))
        << "the new predefined message was cancelled";
}

TEST_F(Chat, NewPredefinedMessageIsSavedButNotSent) {
    // Predefined messages have the same limit of 78 characters, so 79 are already cut to 76 and
    // two dots.
    const std::string kept = std::string(76, 'x') + "..";
    world.tap("chat_addpdm.png");
    world.tap("ADD A MESSAGE");
    world.type(std::string(79, 'x'));
    world.tap("SEND");
    savePicture("chat-added");
    EXPECT_TRUE(world.shows(kept));
    EXPECT_THAT(sentMessages(), IsEmpty());

    // Discards the panel, so that the reopened one has to be built anew and can show only messages
    // that were really saved.
    game().panels().removeAllLayerPtrs();
    world.tap("chatbtn.png");
    world.tap("chat_addpdm.png");
    EXPECT_TRUE(on_screen::scrollTo(kept));
    EXPECT_THAT(game().chat().getPdmList(), Not(Contains("Ready when you are.")))
        << "messages of the server must not be saved";
}

}  // namespace
