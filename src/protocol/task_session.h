#pragma once

#include <functional>
#include <vector>

#include "xmpp/xmpp_client.h"
#include "xmpp/xmpp_task.h"

namespace buzz {

// What a message is about: the player's account, with all that it owns and is asked to open, or a game. A table may
// speak with a resource behind its address, but so do the players who talk through it.
enum class Subject { Account, Game };

// What requests and pushes need to know of the session that starts them. The session fills it in before each login,
// while no XMPP thread runs; from then on that thread reads it.
struct TaskSession {
    XmppClient* client = nullptr;                    // of this login
    std::function<void(XmppTask* request)> timeout;  // a request was not answered in time
    std::vector<Jid> game_domains;                   // the game's servers, and its tables
    std::vector<Jid> login_domains;                  // servers, too, but all others there are players

    // Whether the sender speaks for the game. Whoever could do so could hand out coins, receipts and links.
    bool IsFromGame(const XmlElement& iq, Subject subject) const;
};

TaskSession& task_session();

}  // namespace buzz
