#pragma once

#include <string>
#include <vector>

#include "session/spare/signal_listener_task.h"
#include "session/spare/signal_request_task.h"

// Tasks for the list of games, and for requests with which one player asks another player to play a game.

struct GamesListItemStruct {
    std::string fb_id;
    std::string jabber_id;
    std::string name;  // name of the player
    std::string game_id;
    std::string game_name;
    std::string state;
    std::string time;
    bool dealer = false;
    bool baazi = false;
};

namespace buzz {

class GetGamesListTask : public SignalRequestTask {
public:
    GetGamesListTask() : SignalRequestTask("game:iq:list", "GetGamesListTask") {}
    sigslot::signal<const std::string&> SignalError;
    sigslot::signal<const std::vector<GamesListItemStruct>&> SignalGamesList;

    XmppResult GetGamesList(const Jid& to);

private:
    void DeliverRecord(bool ok, const XmlElement& iq) override;
};

class GameRequestListenerTask : public SignalListenerTask {
public:
    GameRequestListenerTask() : SignalListenerTask("game:iq:confirm") {}
    sigslot::signal<const std::string& /*game*/, const std::string& /*game_id*/, const std::string& /*player*/,
                    bool /*dealer*/, bool /*baazi*/>
        SignalGameRequest;

private:
    void DeliverRecord(const XmlElement& iq) override;
};

class GameRequestResponseListenerTask : public SignalListenerTask {
public:
    GameRequestResponseListenerTask() : SignalListenerTask("game:iq:reply") {}
    sigslot::signal<const std::string& /*game*/, const std::string& /*game_id*/, const std::string& /*player*/,
                    bool /*accept*/, bool /*baazi*/>
        SignalGameRequestResponse;

private:
    void DeliverRecord(const XmlElement& iq) override;
};

}  // namespace buzz
