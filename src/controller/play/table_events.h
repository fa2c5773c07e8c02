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
class SeatManager;
class Navigation;
class NearbyPartyDiscovery;
class Party;
class PlayerPictures;
class Profiles;
class Questions;
class Wallet;

// Handles the events of a table: its description arrives, players join or leave, its game begins, or it closes. Creates
// the model of the table from the description, and gives the model access to the controller. Main thread only.
class TableEvents : private Role {
public:
    TableEvents(const CommonRoles& commonRoles, Navigation& navigation, Profiles& profiles, Invitations& invitations,
                SeatManager& seatManager, Party& party, Questions& questions, Wallet& wallet, PlayerPictures& pictures,
                NearbyPartyDiscovery& nearby);
    ~TableEvents();

private:
    friend class SessionRelay;  // calls the private event handlers
    // Handles the description of a table, which may arrive at any time. Replaces the current model with a new one.
    // Ignores the description of a new table while the player is leaving a seat or joining another table. If the player
    // returns to this table, but a saved link leads to another party, follows the link instead.
    void OnTableInformationReceived(const YarvelTableInfoStruct& info);
    // Only handles the closing of a table, and ignores all other updates.
    void OnTableUpdateReceived(const YarvelTableUpdate& update);
    void OnNewPlayerJoined(const YarvelPlayerStruct& player);
    void OnLeaveTableReceived(std::unique_ptr<SeatUpdate> seatUpdate);
    void OnGameInfoReceived(std::unique_ptr<YarvelGameInfo> info);

    class TableModelDelegate;

    std::shared_ptr<YarvelGame> createYarvelGameFromTableInfo(const YarvelTableInfoStruct& info, bool isNewTable) const;
    void showTable(const YarvelGame& game, bool isNewTable, std::optional<bool> wantsToPlay);
    void onTableSceneReady(std::optional<bool> wantsToPlay);
    bool hasSavedLinkToOtherParty(const YarvelTableInfoStruct& info) const;
    void onCurrentTableClosed(const YarvelTableUpdate& update);
    void showPresenceBanner(const std::string& text) const;
    void showPlayerLeftBanner(const YarvelGame& game, const std::string& playerId) const;
    void showNewAdminBanner(const std::string& playerId) const;

    Navigation& navigation_;
    Invitations& invitations_;
    SeatManager& seatManager_;
    Party& party_;
    Questions& questions_;
    Wallet& wallet_;
    PlayerPictures& playerPictures_;
    NearbyPartyDiscovery& nearbyPartyDiscovery_;
    const std::unique_ptr<TableModelDelegate> tableModelDelegate_;
};

}  // namespace roles
