#pragma once

#include <cstdint>
#include <string>

#include "talk/jid.h"

// A player known to the game. The JID is empty if the player has no chat account, such as some friends from social
// networks.
class CFriend {
public:
    // If `jid` is invalid, the player has an empty JID.
    CFriend(std::string name, std::string id, const std::string& jid, std::string status);
    virtual ~CFriend() = default;

    virtual bool isMe() const { return false; }

    const std::string& GetFriendName() const { return name_; }
    void SetFriendName(const std::string& name);  // An empty name is ignored.
    const std::string& GetFriendId() const { return id_; }
    void SetFriendId(const std::string& id) { id_ = id; }
    const buzz::Jid& GetJid() const { return jid_; }
    void SetJid(const buzz::Jid& jid) { jid_ = jid; }

    const std::string& status() const { return online_status_; }
    bool setStatus(const std::string& status);  // Returns whether the status stayed the same.
    bool isOnline() const { return online_status_ == "online"; }
    bool isGameFriend() const { return jid_.IsValid(); }
    bool isLocalFriend() const { return !isGameFriend(); }

    // Sets the path of the picture's file.
    void SetAvatarImagePath(const std::string& path) { avatar_image_path_ = path; }
    const std::string& getImageLink() const { return avatar_url_; }
    void setImageLink(const std::string& link) { avatar_url_ = link; }

    std::int64_t money() const { return money_; }
    void setMoney(std::int64_t money) { money_ = money; }
    std::int64_t xp() const { return xp_; }
    void setXp(std::int64_t xp) { xp_ = xp; }
    int level() const { return level_; }
    void setLevel(int level) { level_ = level; }

private:
    std::string name_;
    std::string id_;  // may be empty
    buzz::Jid jid_;
    std::string online_status_;
    std::string avatar_image_path_;
    std::string avatar_url_;
    std::int64_t money_ = 0;
    std::int64_t xp_ = 0;
    int level_ = 0;

public:  // The rest of this class is unused so far, but kept for later features.
    const std::string& GetAvatarImagePath() const { return avatar_image_path_; }
};

// Marks the record of the local player in a CFriendStore. Unused so far, but kept for later features.
class CurrentUser final : public CFriend {
public:
    using CFriend::CFriend;
    bool isMe() const override { return true; }
};
