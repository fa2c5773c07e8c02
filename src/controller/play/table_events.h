#pragma once

#include <memory>
#include <optional>
#include <string>

#include "controller/role.h"

struct SeatUpdate;
class YarvelGame;
struct YarvelGameInfo;
struct YarvelPlayerStruct;
struct YarvelTableInfoStruct;
struct YarvelTableUpdate;

namespace roles {

class Invitations;
class Joining;
class Navigation;
class Nearby;
class Party;
class Pictures;
class Profiles;
class Questions;
class Wallet;

// What a table says of itself: its description, from which the model is made, who comes and goes, that its game begins
// and that it closes. Also gives the model what it needs of the controller. Main thread only.
class TableEvents : private Role {
public:
    TableEvents(const Basics& basics, Navigation& navigation, Profiles& profiles, Invitations& invitations,
                Joining& joining, Party& party, Questions& questions, Wallet& wallet, Pictures& pictures,
                Nearby& nearby);
    ~TableEvents();

private:
    friend class SessionRelay;  // the session's news
    // At any time: its model takes the place of the current one.
    void OnTableInformationReceived(const YarvelTableInfoStruct& info);
    void OnTableUpdateReceived(const YarvelTableUpdate& update);  // only a table that closes is worth a word
    void OnNewPlayerJoined(const YarvelPlayerStruct& player);
    void OnLeaveTableReceived(std::unique_ptr<SeatUpdate> leave);
    void OnGameInfoReceived(std::unique_ptr<YarvelGameInfo> info);

    class Host;

    std::shared_ptr<YarvelGame> createYarvelGameFromTableInfo(const YarvelTableInfoStruct& info) const;
    void showTable(const YarvelGame& game, bool isNew, std::optional<bool> plays);
    void finishTableStart(std::optional<bool> plays);
    bool leadsAwayFrom(const YarvelTableInfoStruct& info) const;
    void onCurrentTableClosed(const YarvelTableUpdate& update);
    void tellOfPresence(const std::string& text) const;
    void announceLeaving(const YarvelGame& game, const std::string& playerId) const;
    void announceNewAdmin(const std::string& playerId) const;

    Navigation& navigation_;
    Invitations& invitations_;
    Joining& joining_;
    Party& party_;
    Questions& questions_;
    Wallet& wallet_;
    Pictures& pictures_;
    Nearby& nearby_;
    const std::unique_ptr<Host> host_;
};

}  // namespace roles
