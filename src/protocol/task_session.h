#pragma once

#include <functional>
#include <vector>

#include "xmpp/xmpp_client.h"
#include "xmpp/xmpp_task.h"

namespace buzz {

// The subject of a message: the player's account and property, or a game. Tables may send messages about a game from a
// JID with a resource. Players who chat through a table send from such JIDs, too. So messages about the account are not
// accepted from them.
enum class Subject { Account, Game };

// Data about the current login that requests and pushes need. The session sets it before each login, while no XMPP
// thread is running. During the login, only the XMPP thread reads it.
struct TaskSession {
    // The client of the current login.
    XmppClient* client = nullptr;
    // Called if a request gets no reply in time.
    std::function<void(XmppTask* request)> timeout;
    // The domains of the game's servers and tables.
    std::vector<Jid> game_domains;
    // The domains of the login servers. A JID with a user name in one of these domains belongs to a player.
    std::vector<Jid> login_domains;

    // Returns true if the sender is a server or a table of the game, or the player's own account. Messages from others
    // must be ignored, because they could contain faked coins, receipts and links.
    bool IsFromGame(const XmlElement& iq, Subject subject) const;
};

TaskSession& task_session();

}  // namespace buzz
