#pragma once

#include "protocol/account/accounts.h"
#include "protocol/xmpp_listener_task.h"

// The server's questions about the account: shall it be deleted, shall a guest's winnings move to it. Their listeners
// live on the XMPP thread for a whole login and hand each record to the main thread.

namespace game_tasks {

class AccountDeleteRequestedListenerTask : public buzz::XmppListenerTask<AccountDeletionRequest> {
public:
    AccountDeleteRequestedListenerTask() : XmppListenerTask("rbz:iq:accountdeletion") {}

private:
    AccountDeletionRequest ExtractFromPacket(const buzz::XmlElement& iq) override;
};

class AskForUserExistencenceListenerTask : public buzz::XmppListenerTask<UserMigrateStruct> {
public:
    AskForUserExistencenceListenerTask() : XmppListenerTask("yarvel:iq:userexistence") {}

private:
    UserMigrateStruct ExtractFromPacket(const buzz::XmlElement& iq) override;
};

}  // namespace game_tasks
