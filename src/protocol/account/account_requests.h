#pragma once

#include <string>

#include "protocol/account/accounts.h"
#include "protocol/game/tournaments.h"
#include "protocol/xmpp_notifier_task.h"

// Requests about the deletion of the account, the transfer of a guest's winnings, and the registration for a
// tournament. Each task runs on the XMPP thread until the reply arrives, and passes the content of the reply to the
// main thread.

namespace game_tasks {

// Requests the deletion of the player's account, or cancels it if `reject` is true.
class DeleteAccountRequestNotifierTask : public buzz::XmppNotifierTask<AccountDeletionRequest> {
public:
    DeleteAccountRequestNotifierTask() : XmppNotifierTask("rbz:iq:deletedata") {}
    void RequestDeleteAccount(const buzz::Jid& game_server, bool reject) {
        MakeQuery(buzz::STR_SET, game_server, {{"reject", buzz::FlagText(reject)}});
    }

private:
    AccountDeletionRequest ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

// Accepts or rejects the transfer of a guest's winnings to the player's account.
class UserMigrateNotifierTask : public buzz::XmppOutcomeTask<UserExistStruct> {
public:
    UserMigrateNotifierTask() : XmppOutcomeTask("yarvel:iq:migrate") {}
    // `guest` is the user name of this device's guest account.
    void UserMigrateNotifier(const buzz::Jid& game_server, const std::string& guest, bool migrate) {
        MakeQuery(buzz::STR_GET, game_server, {{"old_id", guest}, {"migrate", buzz::FlagText(migrate)}});
    }
};

// Registers the player for a tournament.
class TournamentRegistrationNotifierTask : public buzz::XmppNotifierTask<TournamentRegistrationInfoStruct> {
public:
    TournamentRegistrationNotifierTask() : XmppNotifierTask("yarvel:iq:notifyregistration") {}
    void notifyRegistration(const buzz::Jid& game_server, const std::string& tournament_id, const std::string& sku,
                            const std::string& url) {
        MakeQuery(buzz::STR_SET, game_server, {{"tour_id", tournament_id}, {"sku", sku}, {"url", url}});
    }

private:
    TournamentRegistrationInfoStruct ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

}  // namespace game_tasks
