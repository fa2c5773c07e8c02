#pragma once

#include <string>
#include <vector>

#include "controller/role.h"

struct VCardInfoStrt;
struct VcardInfoForWebStruct;
struct YarvelPlayerStruct;

namespace roles {

class Navigation;

// What the server tells of single players: the profile for its dialog, a card with a name and a picture, and the cards
// that a web page asks for. Main thread only.
class Profiles : private Role {
public:
    Profiles(const Basics& basics, Navigation& navigation) : Role(basics), navigation_(navigation) {}

    // Opens the dialog, still empty. An open party information is only hidden.
    void showInfoDialog();
    // Fills it: with a player of the current table or, away from any table and without an id, with the own player.
    void getPlayerInfo(const std::string& tableId, const std::string& playerId);
    void updatePlayerInfoDialogForPlayerInfo(const YarvelPlayerStruct& profile) const;

    // The answer goes to the page that is open over the lobby.
    void getVcardInfoForWeb(std::vector<std::string> ids);

private:
    friend class SessionRelay;  // the session's news
    void OnVcardInfoSuccess(const VCardInfoStrt& card);

    friend class TableEvents;
    // The request itself, for the table's model.
    void GetPlayerInfo(const std::string& to, const std::string& playerId);

    void OnGetPlayerInfoSuccess(const YarvelPlayerStruct& profile) const;
    void OnGetPlayerInfoError(const std::string& error) const;
    void onGetVcardInfoForWebSucess(const VcardInfoForWebStruct& answer) const;
    void takeOwnCard(const VCardInfoStrt& card) const;

    Navigation& navigation_;

public:  // Spare: nothing calls these.
    void onGetVcardInfoForWebError(const std::string&) {}
};

}  // namespace roles
