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

// Sends and receives invitations to tables and tournaments. Each received invitation is shown as a banner. Only the
// banner stores the invitation until the player accepts it. If the player declines, nothing is sent to the server. Main
// thread only.
class Invitations : private Role {
public:
    Invitations(const CommonRoles& commonRoles, Navigation& navigation, SeatManager& seatManager);

    void askForGameRequests();  // requests the invitations that arrived while the player was offline

    // Invites friends to the current table. Does nothing if `tableId` is another table.
    void sendGameChallenge(const std::string& tableId, std::vector<std::string> friends);

    // Asks friends to send energy.
    void sendInviteList(std::vector<EnergyRewardStruct> friends);

private:
    friend class SessionRelay;  // calls the private handlers of the session's events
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
