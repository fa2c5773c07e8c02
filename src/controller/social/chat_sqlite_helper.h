#pragma once

#include <array>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "controller/screens/panel_rows.h"

namespace quobi {
class SqliteDatabase;
}

// Stores the chat's message log and the player's predefined messages (PDMs) in a database on the device. The database
// is open only during a call. If the player is unknown or the database fails, nothing is saved or loaded. Main thread
// only.
class ChatSqliteHelper final {
public:
    using Texts = std::vector<std::string>;

    // `owner` returns the JID of the local player, or "" if the player is unknown.
    explicit ChatSqliteHelper(std::function<std::string()> owner);
    ~ChatSqliteHelper();

    // All accounts on the device share the predefined messages.
    bool savePDM(const std::string& text);
    const Texts& getClientPDMs();

private:
    // The database closes when the returned object is destroyed.
    quobi::SqliteDatabase openDatabase() const;
    bool CreateMessageLogTable();
    bool CreatePDMTable();
    void GeneratePdmsIfTableEmpty();
    void loadPDMs();

    // Executes the statement. Its parameter ?1 is the owner's JID. `parameters` contains the others, from ?2 on.
    bool executeStatementForOwner(const std::string& statement, Texts parameters) const;

    const std::function<std::string()> owner_;
    const std::string databasePath_;
    Texts predefinedMessages_;

public:  // The rest of this class is unused so far, but kept for later features.
    using Messages = std::vector<GameMessageStruct>;

    const std::string& GetMessageLogDBPath() const { return databasePath_; }

    // The player's own predefined messages, and those from the server. The database stores none from the server, so
    // getServerPDMs() always returns an empty list.
    Texts getServerPDMs() const { return {}; }
    int getClientPDMsCount() { return static_cast<int>(getClientPDMs().size()); }
    int getServerPDMsCount() const { return 0; }
    int GetAllPDMsCount() { return getClientPDMsCount() + getServerPDMsCount(); }
    std::array<Texts, 2> getAllPDMs() { return {getClientPDMs(), getServerPDMs()}; }
    std::string getPDMAtIndex(int index);
    bool deletePDMAtIndex(int index);  // returns false if the index is invalid
    bool deletePDM(const std::string& text);

    // The log of the owner's messages. It keeps the latest 100 messages of each sender.
    void AddMessageLogToDataBase(const GameMessageStruct& message);
    void CheckCountAndDeleteMessageForPlayer(const std::string& sender);
    int GetChatMessageCountForPlayer(const std::string& sender);
    void GetMessageFromDataBaseForSender(Messages& appendTo, const std::string& sender);
    void DeleteAllMessageFromDatabaseForSender(const std::string& sender);
    void MarkAllMessagesAsReadMessageForSender(const std::string& sender);

    // The list of unread messages. Deleting a message from this list also marks all messages of the same sender as read
    // in the message log. Only deleteAllIncomingMessages(false) leaves the log unchanged.
    void LoadUnreadMessages();
    int getIncomingMessageListSize();
    const Messages& getIncomingMessageList() const { return unreadMessages_; }
    const GameMessageStruct* getIncomingMessageAtIndex(int index) const;
    void pushIncomingMessageInList(GameMessageStruct message);
    void deleteIncomingMessageAtIndex(int index);
    void deleteIncomingMessagesForSender(std::string sender);
    void deleteAllIncomingMessages(bool markRead);

private:  // only for the unused functions above
    void readMessages(const std::string& sqlCondition, const std::string& conditionValue, Messages& appendTo) const;

    Messages unreadMessages_;
};
