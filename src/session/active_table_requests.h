#pragma once

#include <string>

#include "protocol/xmpp_notifier_task.h"

// Requests for returning to a running game after a lost connection. Each task lives on the XMPP thread until the reply
// arrives. The data of the reply is then passed to the main thread.

namespace talk_common {

struct ActiveGameCheckStruct {
    buzz::Jid table;  // empty if no game is running
    std::string error;
};

struct JoinActiveGameStruct {
    buzz::Jid table;
    std::string choice;
    std::string error;
};

// Asks the server whether a game that the player was disconnected from is still running.
class CheckActiveGameTask : public buzz::XmppNotifierTask<ActiveGameCheckStruct> {
public:
    CheckActiveGameTask() : XmppNotifierTask("game:iq:activetable") {}
    void GetActiveTable(const buzz::Jid& game_server);

private:
    ActiveGameCheckStruct ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

// Tells the table whether the player wants to return to the game.
class JoinActiveGameTask : public buzz::XmppNotifierTask<JoinActiveGameStruct> {
public:
    JoinActiveGameTask() : XmppNotifierTask("game:iq:joinactivetable") {}
    void JoinActiveTable(const buzz::Jid& table, const std::string& choice);  // `choice` is "yes" or "no".

private:
    JoinActiveGameStruct ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

}  // namespace talk_common
