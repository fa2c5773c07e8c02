#pragma once

#include <memory>
#include <set>
#include <string>
#include <vector>

#include "controller/role.h"

class CFriend;
struct FriendInfo;

namespace roles {

class Pictures;

// Takes the server's news of friends into the session's friend store, finds the own player among them, and knows who
// is online.
class Friends : private Role {
public:
    Friends(const Basics& basics, Pictures& pictures);

    // JIDs, and never the own one.
    const std::set<std::string>& onlinePlayers() const { return onlinePlayers_; }
    // The lobby's head-to-head button moves while somebody is online.
    void animateHTHBUtton() const;

    // Friends beside those of the friend store. The server names none.
    std::vector<std::shared_ptr<CFriend>> getFriendList() const { return {}; }

private:
    friend class SessionRelay;  // the session's news
    void UpdateFriendsList(const std::vector<FriendInfo>& entries);

    friend class Leaderboards;  // a new board says anew who is online
    void clearOnlinePlayers() { onlinePlayers_.clear(); }
    void setOnlinePlayersList(const std::string& jid);

    bool isOwnAccount(const FriendInfo& entry) const;
    void takeOwnAccount(const FriendInfo& entry);
    void takeOwnGuest(const FriendInfo& entry);
    void takeFriend(const FriendInfo& entry);
    void announcePresence(CFriend& known, const FriendInfo& entry);

    Pictures& pictures_;
    std::set<std::string> onlinePlayers_;

public:  // Spare: nothing calls these.
    void OnFriendListSuccess() {}
    void OnFriendListError(const std::string&) {}
};

}  // namespace roles
