#pragma once

#include <string>

#include "protocol/social/party.h"
#include "protocol/social/players.h"
#include "protocol/xmpp_notifier_task.h"

// Requests to the table about the settings and the start of a party, and about taking part in a running game. Each task
// runs on the XMPP thread until the reply arrives, and passes the content of the reply to the main thread.

namespace game_tasks {

// Tells the table whether the player takes part in the game or only watches it.
class ActivatePlayerTask : public buzz::XmppOutcomeTask<ActivatePlayerStruct> {
public:
    ActivatePlayerTask() : XmppOutcomeTask("yarvel:iq:activatepartyjoin", "An error occurred while leaving table.") {}
    void ActivatePlayer(const buzz::Jid& table, bool activate) {
        MakeQuery(buzz::STR_SET, table, {{"activate", buzz::FlagText(activate)}});
    }
};

// The following requests are only allowed for the owner of the party.

class SetPartyConfigTask : public buzz::XmppNotifierTask<PartyConfigStruct> {
public:
    SetPartyConfigTask() : XmppNotifierTask("yarvel:iq:setpartyconfig") {}
    void SetPartyConfig(const buzz::Jid& table, const std::string& name, bool near_by) {
        MakeQuery(buzz::STR_SET, table, {{"party_name", name}, {"near_by", buzz::FlagText(near_by)}});
    }

private:
    PartyConfigStruct ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

// Starts the party's game immediately.
class StartPartyTask : public buzz::XmppOutcomeTask<StartPartyStruct> {
public:
    StartPartyTask() : XmppOutcomeTask("yarvel:iq:startgame", "An error occurred while starting party.") {}
    void StartTheParty(const buzz::Jid& table) { MakeQuery(buzz::STR_SET, table); }
};

// Postpones the automatic start of the party's game.
class ExtendPartyStartTimeTask : public buzz::XmppNotifierTask<ExtendPartyStartTimeStruct> {
public:
    ExtendPartyStartTimeTask() : XmppNotifierTask("yarvel:iq:extendautogamestart") {}
    void ExtendPartyTimeBy(const buzz::Jid& table, const std::string& seconds) {
        MakeQuery(buzz::STR_SET, table, {{"extendtime", seconds}});
    }

private:
    ExtendPartyStartTimeStruct ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

}  // namespace game_tasks
