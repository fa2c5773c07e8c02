#pragma once

#include "protocol/account/achievements.h"
#include "protocol/game/power_ups.h"
#include "protocol/store/inventory.h"
#include "protocol/xmpp_listener_task.h"

// Pushes about coins, energy, power-ups and achievements. The listeners run on the XMPP thread as long as the player is
// logged in, and pass the content of each push to the main thread.

namespace game_tasks {

class PlayerUpdateMoneyListenerTask : public buzz::XmppListenerTask<YarvelPlayerUpdateMoneyStruct> {
public:
    PlayerUpdateMoneyListenerTask() : XmppListenerTask("yarvel:iq:updatemoney") {}

private:
    YarvelPlayerUpdateMoneyStruct ExtractFromPacket(const buzz::XmlElement& iq) override;
};

class EnergyInventoryListenerTask : public buzz::XmppListenerTask<EnergyInventoryStruct> {
public:
    EnergyInventoryListenerTask() : XmppListenerTask("yarvel:iq:energyupdate") {}

private:
    EnergyInventoryStruct ExtractFromPacket(const buzz::XmlElement& iq) override;
};

class PowerUpInventoryListenerTask : public buzz::XmppListenerTask<PowerUpInventoryStruct> {
public:
    PowerUpInventoryListenerTask() : XmppListenerTask("yarvel:iq:powerupupdate") {}

private:
    PowerUpInventoryStruct ExtractFromPacket(const buzz::XmlElement& iq) override;
};

class PowerUpListenerTask : public buzz::XmppListenerTask<PowerUPListStruct> {
public:
    PowerUpListenerTask() : XmppListenerTask("yarvel:iq:powerlist") {}

private:
    PowerUPListStruct ExtractFromPacket(const buzz::XmlElement& iq) override;
};

class AchievementListener : public buzz::XmppListenerTask<AchievementsInfoStruct> {
public:
    AchievementListener() : XmppListenerTask("yarvel:iq:broadcast:achivement") {}

private:
    AchievementsInfoStruct ExtractFromPacket(const buzz::XmlElement& iq) override;
};

}  // namespace game_tasks
