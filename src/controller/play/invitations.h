#pragma once

#include <string>
#include <vector>

#include "controller/role.h"

struct EnergyRewardStruct;
struct GameChallengeStruct;
struct InvitationResponseStruct;

namespace roles {

class Joining;
class Navigation;

// Invitations to tables and tournaments, in both directions. One that arrives becomes a banner, and lives in it until
// it is accepted; one that is declined gets no answer. Main thread only.
class Invitations : private Role {
public:
    Invitations(const Basics& basics, Navigation& navigation, Joining& joining);

    void askForGameRequests();  // those that came while the player was away

    // To the current table only.
    void sendGameChallenge(const std::string& tableId, std::vector<std::string> friends);

    // Asks friends for energy.
    void sendInviteList(std::vector<EnergyRewardStruct> friends);

private:
    friend class SessionRelay;  // the session's news
    void onGameChallengeReceived(const GameChallengeStruct& invitation);
    void onInvitationResponseReceived(const InvitationResponseStruct& response) const;

    void offerTable(const GameChallengeStruct& invitation);
    void acceptTable(const GameChallengeStruct& invitation);
    void offerTournament(const GameChallengeStruct& invitation);
    void acceptTournament(const GameChallengeStruct& invitation);
    void openTournamentPage(const GameChallengeStruct& invitation) const;

    Navigation& navigation_;
    Joining& joining_;
};

}  // namespace roles
