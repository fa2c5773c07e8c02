#pragma once

#include <string>

#include "protocol/xmpp_notifier_task.h"

// Requests about the table at which the player has a seat. The tasks run on the XMPP thread and pass the data of the
// replies to the main thread.

namespace talk_common {

struct ActiveGameCheckStruct {
    buzz::Jid table;  // empty if the player has no seat or the request has failed
    std::string error;
};

struct JoinActiveGameStruct {
    buzz::Jid table;
    std::string choice;
    std::string error;
};

// Asks the server at which table the player has a seat.
class CheckActiveGameTask : public buzz::XmppNotifierTask<ActiveGameCheckStruct> {
public:
    CheckActiveGameTask() : XmppNotifierTask("game:iq:activetable") {}
    void GetActiveTable(const buzz::Jid& game_server);

private:
    ActiveGameCheckStruct ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

// Tells the table whether the player wants to return to it.
class JoinActiveGameTask : public buzz::XmppNotifierTask<JoinActiveGameStruct> {
public:
    JoinActiveGameTask() : XmppNotifierTask("game:iq:joinactivetable") {}
    void JoinActiveTable(const buzz::Jid& table, const std::string& choice);  // `choice` is "yes" or "no".

private:
    JoinActiveGameStruct ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

}  // namespace talk_common
