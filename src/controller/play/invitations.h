#pragma once

#include <string>
#include <vector>

#include "controller/role.h"

struct EnergyRewardStruct;
struct GameChallengeStruct;
struct InvitationResponseStruct;

namespace roles {

class SeatManager;
class Navigation;

// Invites friends to a table. Shows received invitations as banners. The banner stores the invitation. If the player
// declines, nothing is sent to the server. Main thread only.
class Invitations : private Role {
public:
    Invitations(const CommonRoles& commonRoles, Navigation& navigation, SeatManager& seatManager);

    void askForGameRequests();  // requests the invitations that arrived while the player was offline

    // Invites friends to the current table. Does nothing if `tableId` is another table.
    void sendGameChallenge(const std::string& tableId, std::vector<std::string> friends);

    // Sends the server the friends whom the player has selected in the energy invite dialog.
    void sendInviteList(std::vector<EnergyRewardStruct> friends);

private:
    friend class SessionRelay;  // calls the private event handlers
    void onGameChallengeReceived(const GameChallengeStruct& invitation);
    void onInvitationResponseReceived(const InvitationResponseStruct& response) const;

    void showTableInvitation(const GameChallengeStruct& invitation);
    void acceptTableInvitation(const GameChallengeStruct& invitation);
    void showTournamentInvitation(const GameChallengeStruct& invitation);
    void acceptTournamentInvitation(const GameChallengeStruct& invitation);
    void openTournamentPage(const GameChallengeStruct& invitation) const;

    Navigation& navigation_;
    SeatManager& seatManager_;
};

}  // namespace roles
