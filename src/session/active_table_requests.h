#pragma once

#include <string>

#include "protocol/xmpp_notifier_task.h"

// The way back to a game after a lost connection. Each task lives on the XMPP thread until its reply, whose record goes
// to the main thread.

namespace talk_common {

struct ActiveGameCheckStruct {
    buzz::Jid table;  // empty when there is none
    std::string error;
};

struct JoinActiveGameStruct {
    buzz::Jid table;
    std::string choice;
    std::string error;
};

// Whether a game is still running that the player has dropped out of.
class CheckActiveGameTask : public buzz::XmppNotifierTask<ActiveGameCheckStruct> {
public:
    CheckActiveGameTask() : XmppNotifierTask("game:iq:activetable") {}
    void GetActiveTable(const buzz::Jid& game_server);

private:
    ActiveGameCheckStruct ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

// Tells that table whether the player comes back.
class JoinActiveGameTask : public buzz::XmppNotifierTask<JoinActiveGameStruct> {
public:
    JoinActiveGameTask() : XmppNotifierTask("game:iq:joinactivetable") {}
    void JoinActiveTable(const buzz::Jid& table, const std::string& choice);  // "yes" or "no"

private:
    JoinActiveGameStruct ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

}  // namespace talk_common
