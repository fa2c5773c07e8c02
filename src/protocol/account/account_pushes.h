#pragma once

#include "protocol/account/accounts.h"
#include "protocol/xmpp_listener_task.h"

// Pushes about the planned deletion of the account, and with the offer to transfer a guest's winnings to it. The
// listeners run on the XMPP thread as long as the player is logged in, and pass the content of each push to the main
// thread.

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
