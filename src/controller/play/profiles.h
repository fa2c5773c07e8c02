#pragma once

#include <string>
#include <vector>

#include "controller/role.h"

struct VCardInfoStrt;
struct VcardInfoForWebStruct;
struct YarvelPlayerStruct;

namespace roles {

class Navigation;

// Receives the data of single players from the server: the profile for the profile dialog, vCards with a name and a
// picture, and the vCards that a web page requests. Main thread only.
class Profiles : private Role {
public:
    Profiles(const CommonRoles& commonRoles, Navigation& navigation) : Role(commonRoles), navigation_(navigation) {}

    // Opens an empty profile dialog. If the party information dialog is visible, hides that dialog instead.
    void showInfoDialog();
    // Requests the data for the profile dialog. If `tableId` is the current table, this is the data of the player
    // `playerId`. If there is no table and `tableId` is empty, it is the data of the local player.
    void getPlayerInfo(const std::string& tableId, const std::string& playerId);
    void updatePlayerInfoDialogForPlayerInfo(const YarvelPlayerStruct& profile) const;

    // Requests the vCards of these players, and passes them to the web page that is open over the lobby.
    void getVcardInfoForWeb(std::vector<std::string> ids);

private:
    friend class SessionRelay;  // calls the private event handlers
    void OnVcardInfoSuccess(const VCardInfoStrt& card);

    friend class TableEvents;
    // If the profile dialog exists, sends the request to `to`, which is a table or the game server.
    void GetPlayerInfo(const std::string& to, const std::string& playerId);

    void OnGetPlayerInfoSuccess(const YarvelPlayerStruct& profile) const;
    void OnGetPlayerInfoError(const std::string& error) const;
    void onGetVcardInfoForWebSucess(const VcardInfoForWebStruct& reply) const;
    void applyOwnVcard(const VCardInfoStrt& card) const;

    Navigation& navigation_;

public:  // The rest of this class is unused so far, but kept for later features.
    void onGetVcardInfoForWebError(const std::string&) {}
};

}  // namespace roles
