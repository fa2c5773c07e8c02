#pragma once

#include "protocol/game/relearning.h"
#include "protocol/game/results.h"
#include "protocol/xmpp_listener_task.h"

// Pushes with the results of rounds, games, tournament rounds and relearning games. The listeners run on the XMPP
// thread as long as the player is logged in, and pass the content of each push to the main thread.

namespace game_tasks {

class RoundResultListenerTask : public buzz::XmppListenerTask<YarvelRoundResultStruct> {
public:
    RoundResultListenerTask() : XmppListenerTask("yarvel:iq:broadcast:roundresult", buzz::MessageSubject::Game) {}

private:
    YarvelRoundResultStruct ExtractFromPacket(const buzz::XmlElement& iq) override;
};

class GameResultsListenerTask : public buzz::XmppListenerTask<YarvelGameResult> {
public:
    GameResultsListenerTask() : XmppListenerTask("yarvel:iq:broadcast:results", buzz::MessageSubject::Game) {}

private:
    YarvelGameResult ExtractFromPacket(const buzz::XmlElement& iq) override;
};

class TournamentRoundResultListenerTask : public buzz::XmppListenerTask<YarvelTournamentRoundResult> {
public:
    TournamentRoundResultListenerTask()
        : XmppListenerTask("yarvel:iq:broadcast:tourroundresult", buzz::MessageSubject::Game) {}

private:
    YarvelTournamentRoundResult ExtractFromPacket(const buzz::XmlElement& iq) override;
};

class RelearningGameplayPopupListenerTask : public buzz::XmppListenerTask<RelearningGameplayPopupStruct> {
public:
    RelearningGameplayPopupListenerTask() : XmppListenerTask("yarvel:iq:relearninggameplaypopupinfo") {}

private:
    RelearningGameplayPopupStruct ExtractFromPacket(const buzz::XmlElement& iq) override;
};

}  // namespace game_tasks
