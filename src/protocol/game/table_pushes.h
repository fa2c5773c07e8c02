/*
 * Ties each kind of table push to a record type, with one listener class per kind. The constructor
 * gives the base class the name of the query and the subject Game, and the override of
 * ExtractFromPacket builds the record named in the template argument. The classes have no data
 * members of their own, so everything that a receiver needs must be in the record.
 */
#pragma once

#include "protocol/game/tables.h"
#include "protocol/social/party.h"
#include "protocol/social/players.h"
#include "protocol/xmpp_listener_task.h"

// Pushes about the state of a table and its changes: seats, the start of a game, and the settings of a party. The
// listeners run on the XMPP thread as long as the player is logged in, and pass the content of each push to the main
// thread.

namespace game_tasks {

// Each push gives a new, complete record. Parts that the packet lacks are reset to defaults rather
// than kept from an earlier push.
class TableInformationListenerTask : public buzz::XmppListenerTask<YarvelTableInfoStruct> {
public:
    TableInformationListenerTask() : XmppListenerTask("yarvel:iq:tableinfo", buzz::MessageSubject::Game) {}

private:
    YarvelTableInfoStruct ExtractFromPacket(const buzz::XmlElement& iq) override;
};

class TableUpdateListenerTask : public buzz::XmppListenerTask<YarvelTableUpdate> {
public:
    TableUpdateListenerTask() : XmppListenerTask("yarvel:iq:tableupdate", buzz::MessageSubject::Game) {}

private:
    YarvelTableUpdate ExtractFromPacket(const buzz::XmlElement& iq) override;
};

class SeatUpdateListenerTask : public buzz::XmppListenerTask<SeatUpdate> {
public:
    SeatUpdateListenerTask() : XmppListenerTask("yarvel:iq:updateseat", buzz::MessageSubject::Game) {}

private:
    SeatUpdate ExtractFromPacket(const buzz::XmlElement& iq) override;
};

// Uses the same record type as the seats in the table information, but doesn't set the penalty
// letters from the yarvel element.
class YarvelNewPlayerJoinedListenerTask : public buzz::XmppListenerTask<YarvelPlayerStruct> {
public:
    YarvelNewPlayerJoinedListenerTask() : XmppListenerTask("yarvel:iq:playeradd", buzz::MessageSubject::Game) {}

private:
    YarvelPlayerStruct ExtractFromPacket(const buzz::XmlElement& iq) override;
};

// The only listener here whose records can contain STATUS_WATCHING.
class PlayerActivatedListenerTask : public buzz::XmppListenerTask<ActivatePlayerStruct> {
public:
    PlayerActivatedListenerTask()
        : XmppListenerTask("yarvel:iq:broadcast:activatepartyjoin", buzz::MessageSubject::Game) {}

private:
    ActivatePlayerStruct ExtractFromPacket(const buzz::XmlElement& iq) override;
};

class GameInfoListenerTask : public buzz::XmppListenerTask<YarvelGameInfo> {
public:
    GameInfoListenerTask() : XmppListenerTask("yarvel:iq:broadcast:gameinfo", buzz::MessageSubject::Game) {}

private:
    YarvelGameInfo ExtractFromPacket(const buzz::XmlElement& iq) override;
};

class PartyConfigListenerTask : public buzz::XmppListenerTask<PartyConfigStruct> {
public:
    PartyConfigListenerTask() : XmppListenerTask("yarvel:iq:broadcast:setpartyconfig", buzz::MessageSubject::Game) {}

private:
    PartyConfigStruct ExtractFromPacket(const buzz::XmlElement& iq) override;
};

// Passes both times on as text in seconds; an empty text means that the push didn't contain the
// time.
class PartyStartTimeListenerTask : public buzz::XmppListenerTask<ExtendPartyStartTimeStruct> {
public:
    PartyStartTimeListenerTask()
        : XmppListenerTask("yarvel:iq:broadcast:extendautogamestart", buzz::MessageSubject::Game) {}

private:
    ExtendPartyStartTimeStruct ExtractFromPacket(const buzz::XmlElement& iq) override;
};

}  // namespace game_tasks
