#pragma once

#include <string>

#include "protocol/game/power_ups.h"
#include "protocol/store/inventory.h"
#include "protocol/xmpp_notifier_task.h"

// Getting and using energy and power-ups. Each task lives on the XMPP thread until its reply, whose record goes to the
// main thread.

namespace game_tasks {

// Answers an alert about energy: accepts it from a friend, or sends some.
class AcceptSendEnergyTask : public buzz::XmppOutcomeTask<EnergyAcceptSendStruct> {
public:
    AcceptSendEnergyTask() : XmppOutcomeTask("yarvel:iq:acceptsendenergy") {}
    // `id` is the friend, `imageurl` the player's own picture.
    void acceptSendEnergy(const buzz::Jid& game_server, const std::string& action, const std::string& id,
                          const std::string& imageurl, const std::string& energyup, const std::string& alertid) {
        MakeQuery(
            buzz::STR_GET, game_server,
            {{"action", action}, {"id", id}, {"imageurl", imageurl}, {"energyup", energyup}, {"alertid", alertid}});
    }
};

// Uses up energy that the player has in store.
class EnergyUseNotifierTask : public buzz::XmppNotifierTask<EnergyUseStruct> {
public:
    EnergyUseNotifierTask() : XmppNotifierTask("yarvel:iq:claimenergy") {}
    void UseEnergy(const buzz::Jid& game_server, const std::string& energy);

private:
    EnergyUseStruct ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

// Asks how much energy the player has, and when there is more.
class PeriodicEnergyNotifierTask : public buzz::XmppNotifierTask<PeriodicEnergyRefill> {
public:
    PeriodicEnergyNotifierTask() : XmppNotifierTask("yarvel:iq:energyrefill") {}
    void PeriodicEnergyNotifier(const buzz::Jid& game_server) { MakeQuery(buzz::STR_GET, game_server); }

private:
    PeriodicEnergyRefill ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

// Tells that the player has used a power-up. The reply has its id only.
class PowerUpUsedNotifierTask : public buzz::XmppNotifierTask<PowerUPStruct> {
public:
    PowerUpUsedNotifierTask() : XmppNotifierTask("yarvel:iq:notifypowerupused") {}
    void notifyPowerUpUsed(const buzz::Jid& table, const std::string& power_up) {
        MakeQuery(buzz::STR_SET, table, {{"id", power_up}});
    }

private:
    PowerUPStruct ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

}  // namespace game_tasks
