#pragma once

#include <string>

#include "protocol/xmpp_notifier_task.h"

namespace game_tasks {

// Asks for a seat. The reply is the table's id, or why there is none; the table then sends its own description.
class JoinPublicGameTask : public buzz::XmppNotifierTask<std::string> {
public:
    JoinPublicGameTask() : XmppNotifierTask("yarvel:iq:jointable") {}
    // `type` is the kind of game, `id` a party's code; without a type `id` is a table.
    void JoinPublicGame(const buzz::Jid& game_server, const std::string& id, const std::string& type);

private:
    std::string ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

}  // namespace game_tasks
