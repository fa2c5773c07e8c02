#pragma once

#include <string>

#include "protocol/account/accounts.h"
#include "protocol/game/tournaments.h"
#include "protocol/xmpp_notifier_task.h"

// The player's answers about the account, and the registration for a tournament. Each task lives on the XMPP thread
// until its reply, whose record goes to the main thread.

namespace game_tasks {

// Answers the notice that the player's account is about to be deleted.
class DeleteAccountRequestNotifierTask : public buzz::XmppNotifierTask<AccountDeletionRequest> {
public:
    DeleteAccountRequestNotifierTask() : XmppNotifierTask("rbz:iq:deletedata") {}
    // `reject` keeps the account.
    void RequestDeleteAccount(const buzz::Jid& game_server, bool reject) {
        MakeQuery(buzz::STR_SET, game_server, {{"reject", buzz::FlagText(reject)}});
    }

private:
    AccountDeletionRequest ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

// Answers the offer to move what a guest has won to the player's account.
class UserMigrateNotifierTask : public buzz::XmppOutcomeTask<UserExistStruct> {
public:
    UserMigrateNotifierTask() : XmppOutcomeTask("yarvel:iq:migrate") {}
    // `guest` is the user name of the device's guest.
    void UserMigrateNotifier(const buzz::Jid& game_server, const std::string& guest, bool migrate) {
        MakeQuery(buzz::STR_GET, game_server, {{"old_id", guest}, {"migrate", buzz::FlagText(migrate)}});
    }
};

// Tells that the player has registered for a tournament on its web page.
class TournamentRegistrationNotifierTask : public buzz::XmppNotifierTask<TournamentRegistrationInfoStruct> {
public:
    TournamentRegistrationNotifierTask() : XmppNotifierTask("yarvel:iq:notifyregistration") {}
    void notifyRegistration(const buzz::Jid& game_server, const std::string& tournament, const std::string& sku,
                            const std::string& url) {
        MakeQuery(buzz::STR_SET, game_server, {{"tour_id", tournament}, {"sku", sku}, {"url", url}});
    }

private:
    TournamentRegistrationInfoStruct ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

}  // namespace game_tasks
