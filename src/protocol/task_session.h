#pragma once

#include <functional>
#include <vector>

#include "xmpp/xmpp_client.h"
#include "xmpp/xmpp_task.h"

namespace buzz {

// What requests and pushes need to know of the session that starts them. The session fills it in before each login,
// while no XMPP thread runs; from then on that thread reads it.
struct TaskSession {
    XmppClient* client = nullptr;                    // of this login
    std::function<void(XmppTask* request)> timeout;  // a request was not answered in time
    std::vector<Jid> player_domains;                 // where players have their accounts
    Jid game_server;                                 // speaks for the game, even if players live there too

    // Whether another player's client has sent this. Whoever could speak for the server could hand out coins, receipts
    // and links.
    bool IsFromPlayer(const XmlElement& iq) const;
};

TaskSession& task_session();

}  // namespace buzz
