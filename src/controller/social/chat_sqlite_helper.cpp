/*
 * Keeps two SQLite tables, one for predefined messages and one for the message log, with a copy of
 * the predefined and the unread messages in memory. Log statements are limited to the owner, whose
 * JID is asked for again on each call, while predefined messages are read without regard to who
 * saved them. Changes to the predefined messages go to the database first, and the list is then
 * loaded again. The unread list is filled from the log on demand, and removing entries from it can
 * mark log rows as read.
 */
#include "controller/social/chat_sqlite_helper.h"

#include <utility>

#include "engine/device/files.h"
#include "engine/device/settings.h"
#include "platform/files/sqlite_database.h"
#include "platform/settings_keys.h"
#include "platform/text/read_number.h"

using quobi::SqliteDatabase;

namespace {

constexpr int kMessagesPerSender = 100;

template <class List>
bool isValidIndex(const List& list, int index) {
    // std::cmp_less compares by value, so -1 would count as less than the size. The first check is
    // what rejects negative indexes.
    return index >= 0 && std::cmp_less(index, list.size());
}

}  // namespace

ChatSqliteHelper::ChatSqliteHelper(std::function<std::string()> owner)
    : owner_(std::move(owner)), databasePath_(engine::writableFolder() + "chat_bd_test.sqlite") {
    quobi::repairDatabaseAndCreateTables(databasePath_, [this] {
        CreateMessageLogTable();
        CreatePDMTable();
    });
    // This inserts a row, so it must come after the tables are created.
    GeneratePdmsIfTableEmpty();
}

ChatSqliteHelper::~ChatSqliteHelper() = default;

SqliteDatabase ChatSqliteHelper::openDatabase() const { return SqliteDatabase(databasePath_); }

bool ChatSqliteHelper::CreateMessageLogTable() {
    // AddMessageLogToDataBase() inserts without naming columns, so it depends on this column
    // order. An existing table is left as it is, so editing this text does not change databases
    // already on devices.
    return openDatabase().execute(
        "create table if not exists MsgLogTable_QuizQb "
        "(userid TEXT, sender TEXT, content TEXT, msgReceivedType INTEGER, msgType INTEGER, time TEXT)");
}

bool ChatSqliteHelper::CreatePDMTable() {
    return openDatabase().execute("create table if not exists yarvel_pdms (pdm_user TEXT, pdm_content TEXT)");
}

bool ChatSqliteHelper::executeStatementForOwner(const std::string& statement, Texts parameters) const {
    const std::string owner = owner_();
    if (owner.empty()) return false;
    // The owner goes in front, so the caller's first value becomes ?2: {text} turns into {owner,
    // text}.
    parameters.insert(parameters.begin(), owner);
    return openDatabase().execute(statement, parameters);
}

// Despite the name, a setting decides, not the table's content, so the greeting does not return
// after the player deletes it. The setting is stored only after a successful save. If the owner is
// still unknown, the next construction tries again.
void ChatSqliteHelper::GeneratePdmsIfTableEmpty() {
    if (engine::settings().getBool(keys::kPdmsAdded)) return;
    if (savePDM("Hello Everyone!!")) engine::settings().setBool(keys::kPdmsAdded, true);
}

bool ChatSqliteHelper::savePDM(const std::string& text) {
    if (!executeStatementForOwner("insert into yarvel_pdms (pdm_user, pdm_content) values (?1, ?2)", {text}))
        return false;
    loadPDMs();
    return true;
}

// Replaces the list only if the query succeeds, so a failure keeps the previous list. The order by
// rowid must stay the same as in deletePDMAtIndex().
void ChatSqliteHelper::loadPDMs() {
    if (owner_().empty()) return;
    Texts texts;
    const auto addText = [&](sqlite3_stmt* row) { texts.push_back(SqliteDatabase::columnText(row, 0)); };
    if (openDatabase().query("select pdm_content from yarvel_pdms order by rowid", {}, addText)) {
        predefinedMessages_ = std::move(texts);
    }
}

// The returned reference is to the member, whose content changes with the next load. Copy the list
// to keep it, as Chat::getPdmList() does.
const ChatSqliteHelper::Texts& ChatSqliteHelper::getClientPDMs() {
    if (predefinedMessages_.empty()) loadPDMs();
    return predefinedMessages_;
}

std::string ChatSqliteHelper::getPDMAtIndex(int index) {
    if (owner_().empty()) return {};
    loadPDMs();
    return isValidIndex(predefinedMessages_, index) ? predefinedMessages_[index] : std::string();
}

bool ChatSqliteHelper::deletePDMAtIndex(int index) {
    if (owner_().empty()) return false;
    loadPDMs();
    if (!isValidIndex(predefinedMessages_, index)) return false;
    // The offset counts rows in the order that loadPDMs() uses, so index 2 deletes the third row.
    // Neither query filters by pdm_user. A filter in only one of them would make the index point
    // to another row.
    const bool deleted = openDatabase().execute(
        "delete from yarvel_pdms where rowid = (select rowid from yarvel_pdms order by rowid limit 1 offset ?1)",
        {std::to_string(index)});
    loadPDMs();
    return deleted;
}

// Deletes every row with this exact text, whichever account saved it. An empty text deletes
// nothing, and the result then tells only whether the database could be opened.
bool ChatSqliteHelper::deletePDM(const std::string& text) {
    if (owner_().empty()) return false;
    SqliteDatabase database = openDatabase();
    if (text.empty()) return database.isOpen();
    const bool deleted = database.execute("delete from yarvel_pdms where pdm_content = ?1", {text});
    loadPDMs();
    return deleted;
}

void ChatSqliteHelper::AddMessageLogToDataBase(const GameMessageStruct& message) {
    const bool inserted = executeStatementForOwner(
        "insert into MsgLogTable_QuizQb values (?1, ?2, ?3, ?4, ?5, ?6)",
        {message.sender, message.content, std::to_string(message.msgReceivedType), std::to_string(message.msgType),
         std::to_string(static_cast<std::int64_t>(message.time))});
    if (inserted) CheckCountAndDeleteMessageForPlayer(message.sender);
}

// Sorts the sender's rows from newest to oldest, skips the first 100 and deletes the rest. In
// SQLite, "limit -1" means no limit, and it is needed because an offset cannot stand without a
// limit. With 103 rows, the 3 oldest go.
void ChatSqliteHelper::CheckCountAndDeleteMessageForPlayer(const std::string& sender) {
    executeStatementForOwner(
        "delete from MsgLogTable_QuizQb where rowid in (select rowid from MsgLogTable_QuizQb "
        "where userid = ?1 and sender = ?2 order by rowid desc limit -1 offset ?3)",
        {sender, std::to_string(kMessagesPerSender)});
}

// Reads all of the sender's messages to count them, and gives 0 if the owner is unknown.
int ChatSqliteHelper::GetChatMessageCountForPlayer(const std::string& sender) {
    Messages messages;
    GetMessageFromDataBaseForSender(messages, sender);
    return static_cast<int>(messages.size());
}

void ChatSqliteHelper::GetMessageFromDataBaseForSender(Messages& appendTo, const std::string& sender) {
    readMessages("sender = ?2", sender, appendTo);
}

void ChatSqliteHelper::DeleteAllMessageFromDatabaseForSender(const std::string& sender) {
    executeStatementForOwner("delete from MsgLogTable_QuizQb where userid = ?1 and sender = ?2", {sender});
}

void ChatSqliteHelper::MarkAllMessagesAsReadMessageForSender(const std::string& sender) {
    // The new value is ?3 although it comes first in the statement, because ?1 and ?2 are taken by
    // the owner and the sender.
    executeStatementForOwner("update MsgLogTable_QuizQb set msgType = ?3 where userid = ?1 and sender = ?2",
                             {sender, std::to_string(GameMessageStruct::kRead)});
}

// The condition becomes part of the SQL text, so callers pass fixed text that refers to the value
// as ?2. Rows are added to the end of `appendTo`, from oldest to newest, and what it already holds
// stays.
void ChatSqliteHelper::readMessages(const std::string& sqlCondition, const std::string& conditionValue,
                                    Messages& appendTo) const {
    const std::string owner = owner_();
    if (owner.empty()) return;
    const auto addMessage = [&](sqlite3_stmt* row) {
        GameMessageStruct& message = appendTo.emplace_back();
        message.sender = SqliteDatabase::columnText(row, 0);
        message.content = SqliteDatabase::columnText(row, 1);
        message.msgReceivedType = sqlite3_column_int(row, 2);
        message.time = quobi::readDecimalNumber(SqliteDatabase::columnText(row, 3));
    };
    openDatabase().query(
        "select sender, content, msgReceivedType, time from MsgLogTable_QuizQb where userid = ?1 and " + sqlCondition +
            " order by rowid",
        {owner, conditionValue}, addMessage);
}

// Adds to the list without clearing it, so a second call would repeat the same rows. The callers
// in this class first check that the list is empty.
void ChatSqliteHelper::LoadUnreadMessages() {
    readMessages("msgType = ?2", std::to_string(GameMessageStruct::kUnread), unreadMessages_);
}

// Call this before reading by index: getIncomingMessageAtIndex() and getIncomingMessageList() do
// not load anything themselves.
int ChatSqliteHelper::getIncomingMessageListSize() {
    if (unreadMessages_.empty()) LoadUnreadMessages();
    return static_cast<int>(unreadMessages_.size());
}

// The pointer is into the vector, so it must not be used after a message is added or removed.
const GameMessageStruct* ChatSqliteHelper::getIncomingMessageAtIndex(int index) const {
    return isValidIndex(unreadMessages_, index) ? &unreadMessages_[index] : nullptr;
}

void ChatSqliteHelper::pushIncomingMessageInList(GameMessageStruct message) {
    unreadMessages_.insert(unreadMessages_.begin(), std::move(message));
}

void ChatSqliteHelper::deleteIncomingMessageAtIndex(int index) {
    if (!isValidIndex(unreadMessages_, index)) return;
    // Must run before the erase, which destroys the message that holds the sender's name.
    MarkAllMessagesAsReadMessageForSender(unreadMessages_[index].sender);
    unreadMessages_.erase(unreadMessages_.begin() + index);
}

// `sender` is a copy on purpose: a reference to a name inside this list would not survive the
// erase, and the name is still needed afterwards.
void ChatSqliteHelper::deleteIncomingMessagesForSender(std::string sender) {
    std::erase_if(unreadMessages_, [&](const GameMessageStruct& message) { return message.sender == sender; });
    MarkAllMessagesAsReadMessageForSender(sender);
}

void ChatSqliteHelper::deleteAllIncomingMessages(bool markRead) {
    if (markRead) {
        // Without this load, unread messages that are only in the log would not be marked.
        if (unreadMessages_.empty()) LoadUnreadMessages();
        for (const GameMessageStruct& message : unreadMessages_) MarkAllMessagesAsReadMessageForSender(message.sender);
    }
    unreadMessages_.clear();
}
