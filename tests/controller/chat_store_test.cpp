/*
 * Tests the storage of chat messages, unread messages and predefined messages on a real database
 * file in a fresh folder. The tests often open a second helper, which can know only what the first
 * one has left on disk. They also change the owner to act as another account on the same file.
 */
#include <gmock/gmock.h>

#include <filesystem>

#include "controller/social/chat_sqlite_helper.h"
#include "engine/device/files.h"
#include "fresh_data_folder.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class ChatDatabase : public testing::Test {
protected:
    ChatSqliteHelper open() {
        // The helper asks for the owner through this function, so a test can switch accounts while
        // a store is open. The function refers to the fixture, so no store may outlive it.
        return ChatSqliteHelper([this] { return owner; });
    }
    static ChatSqliteHelper::Messages logOf(ChatSqliteHelper& store, const std::string& sender) {
        ChatSqliteHelper::Messages messages;
        store.GetMessageFromDataBaseForSender(messages, sender);
        return messages;
    }

    const FreshDataFolder folder;
    std::string owner = "me@quiz.test";
};

TEST_F(ChatDatabase, AddsTheDefaultGreetingToThePredefinedMessagesOnlyOnce) {
    // Without an owner not even the greeting is added.
    owner = "";
    EXPECT_THAT(open().getAllPDMs(), ElementsAre(IsEmpty(), IsEmpty()));
    owner = "me@quiz.test";
    // This opening adds the greeting. If the next one added it again, it would be listed twice.
    open();
    EXPECT_THAT(open().getAllPDMs(), ElementsAre(ElementsAre("Hello Everyone!!"), IsEmpty()));
}

TEST_F(ChatDatabase, SavesAndDeletesPredefinedMessages) {
    ChatSqliteHelper store = open();
    // Put into an SQL statement without escaping, this text would end the string and drop the
    // table.
    const std::string tricky = "'); drop table yarvel_pdms; --";
    for (const std::string& text : {tricky, std::string("Bye"), std::string("Again?")})
        EXPECT_TRUE(store.savePDM(text));
    // The greeting has index 0 and the three saved messages have 1 to 3, so index 4 is past the
    // end and gives an empty text.
    EXPECT_EQ(store.getPDMAtIndex(1), tricky);
    EXPECT_EQ(store.getPDMAtIndex(4), "");
    EXPECT_TRUE(store.deletePDMAtIndex(2));
    EXPECT_FALSE(store.deletePDMAtIndex(-1));
    EXPECT_TRUE(store.deletePDM("Hello Everyone!!"));
    EXPECT_THAT(store.getClientPDMs(), ElementsAre(tricky, "Again?"));
    owner = "other@quiz.test";
    EXPECT_EQ(open().GetAllPDMsCount(), 2);

    // Without the file both changes must fail and leave the list that the store holds as it was.
    std::filesystem::remove(store.GetMessageLogDBPath());
    EXPECT_FALSE(store.deletePDM("Again?"));
    EXPECT_FALSE(store.savePDM("Lost"));
    EXPECT_THAT(store.getClientPDMs(), ElementsAre(tricky, "Again?"));
}

TEST_F(ChatDatabase, ReplacesADamagedDatabaseFile) {
    open();
    // This text is not in the format of SQLite, so the next opening finds a file that it cannot
    // use.
    ASSERT_TRUE(engine::writeFile(engine::writableFolder() + "chat_bd_test.sqlite", "no database"));
    EXPECT_TRUE(open().savePDM("Again?"));
    // The greeting does not come back with the new file, so the saved message stands alone.
    EXPECT_THAT(open().getClientPDMs(), ElementsAre("Again?"));
}

TEST_F(ChatDatabase, KeepsOnlyTheNewestHundredMessagesOfEachSender) {
    ChatSqliteHelper store = open();
    store.AddMessageLogToDataBase({.sender = "ben", .time = 17.9});
    // Messages 1 and 2 have to go, which leaves 3 to 102. All have the same time, so the time
    // cannot tell which are the oldest.
    for (int number = 1; number <= 102; ++number) {
        store.AddMessageLogToDataBase({.sender = "anna", .content = std::to_string(number), .time = 1});
    }
    EXPECT_EQ(store.GetChatMessageCountForPlayer("anna"), 100);
    EXPECT_EQ(logOf(store, "anna").at(0).content, "3");
    // Ben's message came first but survives, because the limit applies to each sender separately.
    // The time loses its fraction: 17.9 becomes 17.
    EXPECT_EQ(logOf(store, "ben").at(0).time, 17);
}

TEST_F(ChatDatabase, AccountsCannotReadOrDeleteMessagesOfOtherAccounts) {
    ChatSqliteHelper store = open();
    store.AddMessageLogToDataBase({.sender = "anna"});
    owner = "other@quiz.test";
    EXPECT_THAT(logOf(store, "anna"), IsEmpty());
    // This must not touch the message of the first account, which the count of 1 below confirms.
    store.DeleteAllMessageFromDatabaseForSender("anna");
    owner = "me@quiz.test";
    EXPECT_EQ(store.GetChatMessageCountForPlayer("anna"), 1);
    store.DeleteAllMessageFromDatabaseForSender("anna");
    EXPECT_EQ(store.GetChatMessageCountForPlayer("anna"), 0);
}

TEST_F(ChatDatabase, RemovingAnUnreadMessageMarksAllMessagesOfItsSenderAsRead) {
    ChatSqliteHelper store = open();
    // This message is not marked as unread, so the list below has four entries and not five.
    store.AddMessageLogToDataBase({.sender = "seen at once"});
    for (const char* sender : {"anna", "ben", "anna", "carl"}) {
        store.AddMessageLogToDataBase({.sender = sender, .msgType = GameMessageStruct::kUnread});
    }
    EXPECT_EQ(store.getIncomingMessageListSize(), 4);
    EXPECT_FALSE(store.getIncomingMessageAtIndex(4));
    // Both messages from anna go at once, which leaves ben and carl. The next line removes ben,
    // now at index 0. The call with false keeps carl's message, and only the call with true
    // empties the list.
    store.deleteIncomingMessagesForSender(store.getIncomingMessageAtIndex(0)->sender);
    store.deleteIncomingMessageAtIndex(0);
    store.deleteAllIncomingMessages(false);
    ASSERT_EQ(store.getIncomingMessageListSize(), 1);
    EXPECT_EQ(store.getIncomingMessageList().front().sender, "carl");
    store.deleteAllIncomingMessages(true);
    EXPECT_EQ(store.getIncomingMessageListSize(), 0);
}

}  // namespace
