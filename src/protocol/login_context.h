#pragma once

#include <functional>
#include <vector>

#include "xmpp/xmpp_client.h"
#include "xmpp/xmpp_task.h"

namespace buzz {

// What a message is about. `Account` means the player's account and property. `Game` means a game at a table. A message
// about a game may come from a table's JID with a resource. A message about the account is ignored if it comes from
// such a JID, because another player could have sent it through the table's chat.
enum class MessageSubject { Account, Game };

// Data about the current login that requests and pushes need. The session sets it before it starts the XMPP thread.
// While this thread runs, no other thread may use the data.
struct LoginContext {
    XmppClient* client = nullptr;
    // Ends the login, because the server has not replied to this request in time.
    std::function<void(XmppTask* request)> on_request_timeout;
    // The domains of the game's servers and tables.
    std::vector<Jid> game_domains;
    // The domains of the login servers. A JID with a user name in one of these domains belongs to a player.
    std::vector<Jid> login_domains;

    // Returns true if the sender is a server or a table of the game, or the player's own account. Messages from others
    // could contain faked coins, receipts and links.
    bool IsFromGame(const XmlElement& iq, MessageSubject subject) const;
};

LoginContext& login_context();

}  // namespace buzz
