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

// Handles the events of a table: its description arrives, players join or leave, its game begins, or it closes. Creates
// the model of the table from the description, and gives the model access to the controller. Main thread only.
class TableEvents : private Role {
public:
    TableEvents(const Basics& basics, Navigation& navigation, Profiles& profiles, Invitations& invitations,
                Joining& joining, Party& party, Questions& questions, Wallet& wallet, Pictures& pictures,
                Nearby& nearby);
    ~TableEvents();

private:
    friend class SessionRelay;  // calls the private handlers of the session's events
    // Handles the description of a table, which may arrive at any time. Replaces the current model with a new one.
    void OnTableInformationReceived(const YarvelTableInfoStruct& info);
    // Only handles the closing of a table, and ignores all other updates.
    void OnTableUpdateReceived(const YarvelTableUpdate& update);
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
