#pragma once

#include <string>
#include <vector>

#include "controller/role.h"

struct ActivatePlayerStruct;
struct ExtendPartyStartTimeStruct;
struct PartyConfigStruct;

namespace roles {

class Chat;
class SeatManager;
class NearbyPartyDiscovery;

// Creates and manages parties. A party is a table that players join with a code or an invitation. Its admin gives it a
// name, and starts the game or postpones its start. A player who joins late chooses between playing and watching. Main
// thread only.
class Party : private Role {
public:
    Party(const CommonRoles& commonRoles, SeatManager& seatManager, Chat& chat, NearbyPartyDiscovery& nearby)
        : Role(commonRoles), seatManager_(seatManager), chat_(chat), nearbyPartyDiscovery_(nearby) {}

    void createAPartyTable();
    // Leaves the current table, creates a party, and invites the friends as soon as the party's table is ready.
    void sendPartyChallenge(std::vector<std::string> friends);

    // Only for the admin of the party.
    void setPartyName(const std::string& tableId, const std::string& name);
    void extendStartPartyBy(const std::string& tableId, int seconds);
    void startTheParty(const std::string& tableId);

    // Asks whether the player, who has joined late, wants to play or to watch. When playing, they start with the
    // penalty letters in `letters`.
    void showLateJoinDialog(const std::string& letters);
    // If `activate` is false, the player only watches.
    void activatePlayer(const std::string& tableId, bool activate);

    // Opens the dialog for joining a party by its code, creating a party, or searching for one nearby.
    void joinPartyDialog();
    // Opens the dialog about the current party. Does nothing while a player's profile is open.
    void partyInfoDialog();

    // Called when the player joins a party with the button of the party dialog.
    void setJoinPartyStatus(bool joining) { isJoiningParty_ = joining; }

private:
    friend class SessionRelay;  // calls the private event handlers
    void onPartyConfigReceived(const PartyConfigStruct& config) const;
    void onPartyStartTimeReceived(const ExtendPartyStartTimeStruct& start) const;
    void onPlayerActivated(const ActivatePlayerStruct& player) const;

    void setPartyConfig(const std::string& tableId, const std::string& name);
    void updatePartyConfig(const PartyConfigStruct& config) const;
    void onPartyStarted() const;

    SeatManager& seatManager_;
    Chat& chat_;
    NearbyPartyDiscovery& nearbyPartyDiscovery_;
    bool isJoiningParty_ = false;

public:  // The rest of this class is unused so far, but kept for later features.
    bool getJoinPartyStatus() const { return isJoiningParty_; }
};

}  // namespace roles
