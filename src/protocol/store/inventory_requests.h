#pragma once

#include <string>

#include "protocol/game/power_ups.h"
#include "protocol/store/inventory.h"
#include "protocol/xmpp_notifier_task.h"

// Requests about the player's energy and power-ups. Each task runs on the XMPP thread until the reply arrives, and
// passes the content of the reply to the main thread.

namespace game_tasks {

// Sends the player's answer to an alert in which a friend sends energy or asks for energy.
class AcceptSendEnergyTask : public buzz::XmppOutcomeTask<EnergyAcceptSendStruct> {
public:
    AcceptSendEnergyTask() : XmppOutcomeTask("yarvel:iq:acceptsendenergy") {}
    // `id` is the ID of the friend. `imageurl` is the URL of the player's own picture.
    void acceptSendEnergy(const buzz::Jid& game_server, const std::string& action, const std::string& id,
                          const std::string& imageurl, const std::string& energyup, const std::string& alertid) {
        MakeQuery(
            buzz::STR_GET, game_server,
            {{"action", action}, {"id", id}, {"imageurl", imageurl}, {"energyup", energyup}, {"alertid", alertid}});
    }
};

// Uses energy from the player's inventory.
class EnergyUseNotifierTask : public buzz::XmppNotifierTask<EnergyUseStruct> {
public:
    EnergyUseNotifierTask() : XmppNotifierTask("yarvel:iq:claimenergy") {}
    void UseEnergy(const buzz::Jid& game_server, const std::string& energy_id);

private:
    EnergyUseStruct ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

// Requests the player's current energy and the time of the next refill.
class PeriodicEnergyNotifierTask : public buzz::XmppNotifierTask<PeriodicEnergyRefill> {
public:
    PeriodicEnergyNotifierTask() : XmppNotifierTask("yarvel:iq:energyrefill") {}
    void PeriodicEnergyNotifier(const buzz::Jid& game_server) { MakeQuery(buzz::STR_GET, game_server); }

private:
    PeriodicEnergyRefill ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

// Reports that the player has used a power-up. The reply contains only the ID of the power-up.
class PowerUpUsedNotifierTask : public buzz::XmppNotifierTask<PowerUPStruct> {
public:
    PowerUpUsedNotifierTask() : XmppNotifierTask("yarvel:iq:notifypowerupused") {}
    void notifyPowerUpUsed(const buzz::Jid& table, const std::string& power_up_id) {
        MakeQuery(buzz::STR_SET, table, {{"id", power_up_id}});
    }

private:
    PowerUPStruct ExtractFromPacket(bool ok, const buzz::XmlElement& iq) override;
};

}  // namespace game_tasks
