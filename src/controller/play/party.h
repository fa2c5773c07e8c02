#pragma once

#include <string>
#include <vector>

#include "controller/role.h"

struct ActivatePlayerStruct;
struct ExtendPartyStartTimeStruct;
struct PartyConfigStruct;

namespace roles {

class Chat;
class Joining;
class Nearby;

// A party is a private table: its admin names it, puts off its start or starts it, and who comes late chooses between
// playing and watching. Main thread only.
class Party : private Role {
public:
    Party(const Basics& basics, Joining& joining, Chat& chat, Nearby& nearby)
        : Role(basics), joining_(joining), chat_(chat), nearby_(nearby) {}

    void createAPartyTable();
    // Leaves the current table for a new party. The friends are invited as soon as it is there.
    void sendPartyChallenge(std::vector<std::string> friends);

    // For the admin.
    void setPartyName(const std::string& tableId, const std::string& name);
    void extendStartPartyBy(const std::string& tableId, int seconds);
    void startTheParty(const std::string& tableId);

    // `letters` are those of the penalty word with which the player would start.
    void showLateJoinDialog(const std::string& letters);
    void activatePlayer(const std::string& tableId, bool activate);  // false is to watch

    void joinPartyDialog();  // join by code, create, search nearby
    void partyInfoDialog();  // of the current party; not over a profile

    // The party dialog notes that its join button was pressed.
    void setJoinPartyStatus(bool joining) { joinPartyStatus_ = joining; }

private:
    friend class SessionRelay;  // the session's news
    void onPartyConfigReceived(const PartyConfigStruct& config) const;
    void onPartyStartTimeReceived(const ExtendPartyStartTimeStruct& start) const;
    void onPlayerActivated(const ActivatePlayerStruct& player) const;

    void setPartyConfig(const std::string& tableId, const std::string& name);
    void updatePartyConfig(const PartyConfigStruct& config) const;
    void onPartyStarted() const;

    Joining& joining_;
    Chat& chat_;
    Nearby& nearby_;
    bool joinPartyStatus_ = false;

public:  // Spare: nothing calls these.
    bool getJoinPartyStatus() const { return joinPartyStatus_; }
};

}  // namespace roles
