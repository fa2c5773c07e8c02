#pragma once

#include <memory>
#include <set>
#include <string>
#include <vector>

#include "controller/role.h"

class CFriend;
struct FriendInfo;

namespace roles {

class PlayerPictures;

// Receives the list of friends from the server, and saves it in the session's friend store. Finds the local player in
// this list, and stores which friends are online.
class Friends : private Role {
public:
    Friends(const CommonRoles& commonRoles, PlayerPictures& pictures);

    // Returns the JIDs of the friends who are online.
    const std::set<std::string>& onlinePlayers() const { return onlinePlayers_; }
    // Shows the lobby's animated head-to-head button, or hides it if no friend is online.
    void animateHTHBUtton() const;

    // Always returns an empty list. The session's friend store contains the friends.
    std::vector<std::shared_ptr<CFriend>> getFriendList() const { return {}; }

private:
    friend class SessionRelay;  // calls the private event handlers
    void UpdateFriendsList(const std::vector<FriendInfo>& entries);

    friend class Leaderboards;  // replaces the online players when a leaderboard arrives
    void clearOnlinePlayers() { onlinePlayers_.clear(); }
    void setOnlinePlayersList(const std::string& jid);

    bool isOwnAccount(const FriendInfo& entry) const;
    FriendInfo completeOwnEntry(FriendInfo entry) const;
    void updateOwnAccount(const FriendInfo& entry);
    void updateOwnGuestAccount(const FriendInfo& entry);
    void requestOwnGuestCard() const;
    void publishOwnGuestCard() const;
    void updateFriend(const FriendInfo& entry);
    void updateFriendPresence(CFriend& friendRecord, const FriendInfo& entry);

    PlayerPictures& playerPictures_;
    std::set<std::string> onlinePlayers_;

public:  // The rest of this class is unused so far, but kept for later features.
    void OnFriendListSuccess() {}
    void OnFriendListError(const std::string&) {}
};

}  // namespace roles
