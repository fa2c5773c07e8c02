#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "controller/role.h"
#include "controller/screens/rows.h"

class ChatSqliteHelper;
class LobbyScreen;
enum class MessageReceivedType;
namespace buzz {
class Jid;
}

namespace roles {

// The talk at the current table. In the play scene a message is an emoticon or tells of a power-up; in the lobby it
// goes to the chat panel, or waits for it behind a mark on the chat button.
class Chat : private Role {
public:
    explicit Chat(const Basics& basics);
    ~Chat();

    // `to` is a table's id.
    void sendGameMessage(const std::string& from, const std::string& text, const std::string& to);

    void showChatLayer();           // or closes it
    bool isMessageWaiting() const;  // at the current table, for the panel to open
    void turnChatExcalmationOff();

    // For the picker of predefined messages; without a panel these do nothing.
    void openChatKeyBoard();
    void enableChatEditBox(bool enabled);

    // The player's own predefined messages. One that is added is in the list from then on.
    std::vector<std::string> getPdmList();
    void addPdmToDb(const std::string& text);
    // Made at its first use.
    ChatSqliteHelper& ensureChatStore();

private:
    friend class SessionRelay;  // the session's news
    void OnMessageReceived(const buzz::Jid& from, const std::string& body, MessageReceivedType type, bool delayed);

    std::string seatedSender(const buzz::Jid& from) const;
    void showInLobby(LobbyScreen& lobby, GameMessageStruct message);
    std::vector<GameMessageStruct> takePendingMessages();

    std::map<std::string, std::vector<GameMessageStruct>> pendingChatMessages_;  // by table
    std::unique_ptr<ChatSqliteHelper> chatStore_;

public:  // Spare: nothing calls these.
    std::string getChatLayerText() const;
};

}  // namespace roles
