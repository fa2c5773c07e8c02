/*
 * Passes chat messages from players at the current table to the running screen, and connects the
 * chat panel with the store of predefined messages. An incoming message must come from a player of
 * the current game. The play scene shows it at once, while the lobby gives it to the open panel or
 * keeps it in a map by table id. Opening the panel takes the current table's messages out of that
 * map, and an account change empties the map.
 */
#include "controller/social/chat.h"

#include <utility>

#include "controller/role_includes.h"
#include "controller/social/chat_sqlite_helper.h"
#include "table/bare_jid.h"
#include "table/yarvel_game.h"

namespace roles {
namespace {

constexpr std::size_t kMaxPendingMessages = 100;  // the chat panel does not show more
constexpr std::string_view kPowerUpMark = "//";

// Only the text after the first "//" is shown for a power-up: "ab//cd" has the mark at index 2, so
// the text starts at index 4 and is "cd".
void showInGame(PlayScreen& play, const std::string& sender, const std::string& body) {
    const std::size_t mark = body.find(kPowerUpMark);
    if (mark == std::string::npos) {
        play.addEmoticonChatToPageView(sender, body);
    } else {
        play.addPowerUpUsedToPageView(sender, body.substr(mark + kPowerUpMark.size()));
    }
}

}  // namespace

Chat::Chat(const CommonRoles& commonRoles) : Role(commonRoles) {
    me_.SignalAccountChanged.connect([this] { pendingChatMessages_.clear(); });
}
// Defined here because the header only declares ChatSqliteHelper, and std::unique_ptr needs the
// complete type to delete it.
Chat::~Chat() = default;

void Chat::OnMessageReceived(const buzz::Jid& from, const std::string& body, MessageReceivedType type, bool delayed) {
    if (type == MessageReceivedType::Error || type == MessageReceivedType::ErrorFromBot) return;
    const std::string sender = findSenderAtTable(from);
    if (sender.empty()) return;
    if (PlayScreen* play = screen_.runningPlay()) {
        // currentGame() is not null here, since findSenderAtTable() returns "" without a game.
        // Once the results are reached, the message is dropped, not kept for the lobby.
        const bool isOver = play->isResultShown() || table_.currentGame()->getGameState() == TABLE_RESULTS;
        if (!isOver) showInGame(*play, sender, body);
    } else if (LobbyScreen* lobby = screen_.runningLobby()) {
        showMessageInLobby(*lobby, {.sender = sender,
                                    .content = body,
                                    .msgReceivedType = GameMessageStruct::kReceivedFromOtherPlayer,
                                    .time = delayed ? 1.0 : 0.0});
    }
}

// Returns the id of the player at the table who has sent the message, or "" if the sender is not at the table. If the
// table has forwarded the message, `from` is the table's JID, and its resource names the sender.
std::string Chat::findSenderAtTable(const buzz::Jid& from) const {
    const YarvelGame* game = table_.currentGame();
    if (!game) return {};
    // A forwarded message may name the sender by a JID or only by its node. With the resource
    // "anna", a player whose id is "anna@host" matches through the node. A direct message must
    // match by its bare JID.
    const bool throughTable = table_.isCurrentTable(from.Str());
    const std::string name = throughTable ? from.resource() : from.Str();
    if (name.empty()) return {};
    for (const auto& player : game->getPlayers()) {
        const std::string& id = player->playerId;
        if (isSameBareJid(id, name) || (throughTable && buzz::Jid(id).node() == name)) return id;
    }
    return {};
}

void Chat::showMessageInLobby(LobbyScreen& lobby, GameMessageStruct message) {
    getOrCreateChatDatabase();
    if (auto* panel = panels_.findOpenPanel<ChatPanel>(PanelKind::Chat)) {
        return panel->addChatMessage(std::move(message));
    }
    std::vector<GameMessageStruct>& pending = pendingChatMessages_[table_.currentTableId()];
    if (pending.empty()) lobby.animateChatButton();
    // Dropping the oldest message first keeps the list at 100 or fewer: the 101st message pushes
    // out the first.
    if (pending.size() == kMaxPendingMessages) pending.erase(pending.begin());
    message.msgType = GameMessageStruct::kUnread;
    pending.push_back(std::move(message));
}

// Checking the key is enough, because showMessageInLobby() adds a message whenever it creates an
// entry, and consumePendingMessages() removes the whole entry.
bool Chat::hasPendingMessages() const { return pendingChatMessages_.contains(table_.currentTableId()); }

std::vector<GameMessageStruct> Chat::consumePendingMessages() {
    auto pending = pendingChatMessages_.extract(table_.currentTableId());
    return pending ? std::move(pending.mapped()) : std::vector<GameMessageStruct>();
}

void Chat::sendGameMessage(const std::string& from, const std::string& text, const std::string& to) {
    CJabber::getInstance()->SendMessageW(buzz::Jid(to.empty() ? from : to), from == to ? "To same user" : text);
}

void Chat::showChatLayer() {
    getOrCreateChatDatabase();
    auto* panel = panels_.findPanel<ChatPanel>(PanelKind::Chat);
    if (!panel) {
        panel = panels_.addPanel<ChatPanel>(PanelKind::Chat);
        // The messages are taken out of the map only once there is a panel to receive them. If
        // addPanel() returns null, they keep waiting.
        if (panel) panel->setList(consumePendingMessages());
        return;
    }
    if (panels_.closePanel(PanelKind::Chat)) return;
    panels_.openPanel(PanelKind::Chat);
    // An existing panel gets the waiting messages one by one, so they are added to its list
    // instead of replacing it.
    for (GameMessageStruct& message : consumePendingMessages()) panel->addChatMessage(std::move(message));
}

void Chat::turnChatExcalmationOff() {
    if (auto* lobby = screen_.runningLobby()) lobby->turnChatExcalmationOff();
}

void Chat::openChatKeyBoard() {
    auto* panel = panels_.findPanel<ChatPanel>(PanelKind::Chat);
    if (!panel) return;
    panel->clearText();
    panel->openKeyboard();
}

void Chat::enableChatEditBox(bool enabled) {
    if (auto* panel = panels_.findPanel<ChatPanel>(PanelKind::Chat)) panel->enableChatEditBox(enabled);
}

std::vector<std::string> Chat::getPdmList() { return getOrCreateChatDatabase().getClientPDMs(); }

void Chat::addPdmToDb(const std::string& text) { getOrCreateChatDatabase().savePDM(text); }

ChatSqliteHelper& Chat::getOrCreateChatDatabase() {
    // The helper asks for the JID through this function at each use, so it follows an account
    // change without being created again.
    if (!chatDatabase_) chatDatabase_ = std::make_unique<ChatSqliteHelper>([this] { return me_.myBareJid(); });
    return *chatDatabase_;
}

std::string Chat::getChatLayerText() const {
    const auto* panel = panels_.findPanel<ChatPanel>(PanelKind::Chat);
    return panel ? panel->getChatLayerText() : "";
}

}  // namespace roles
