#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "controller/role.h"
#include "controller/screens/panel_rows.h"

class ChatSqliteHelper;
class LobbyScreen;
enum class MessageReceivedType;
namespace buzz {
class Jid;
}

namespace roles {

// The chat of the current table. In the play scene, a message is an emoticon or reports the use of a power-up. In the
// lobby, the chat panel shows the messages. While the panel is closed, new messages are stored for it, and the chat
// button shows a mark.
class Chat : private Role {
public:
    explicit Chat(const CommonRoles& commonRoles);
    ~Chat();

    // `to` is a table's id.
    void sendGameMessage(const std::string& from, const std::string& text, const std::string& to);

    void showChatLayer();             // opens the panel, or closes it
    bool hasPendingMessages() const;  // whether messages of the current table wait until the panel opens
    void turnChatExcalmationOff();

    // The picker of predefined messages calls these. They do nothing if there is no chat panel.
    void openChatKeyBoard();
    void enableChatEditBox(bool enabled);

    // These read and extend the list of predefined messages.
    std::vector<std::string> getPdmList();
    void addPdmToDb(const std::string& text);
    // The first call creates the object.
    ChatSqliteHelper& getOrCreateChatDatabase();

private:
    friend class SessionRelay;  // calls the private event handlers
    void OnMessageReceived(const buzz::Jid& from, const std::string& body, MessageReceivedType type, bool delayed);

    std::string findSenderAtTable(const buzz::Jid& from) const;
    void showMessageInLobby(LobbyScreen& lobby, GameMessageStruct message);
    std::vector<GameMessageStruct> consumePendingMessages();

    std::map<std::string, std::vector<GameMessageStruct>> pendingChatMessages_;  // by table id
    std::unique_ptr<ChatSqliteHelper> chatDatabase_;

public:  // The rest of this class is unused so far, but kept for later features.
    std::string getChatLayerText() const;
};

}  // namespace roles
