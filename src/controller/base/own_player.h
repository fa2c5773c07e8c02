#pragma once

#include <memory>
#include <string>

#include "controller/base/signal.h"

class CFriend;

namespace roles {

// Who plays on this device, how that player is logged in, and whether the line is there.
class OwnPlayer {
public:
    static bool hasNetwork();
    static bool isLoggedIn();
    static bool isOnline() { return hasNetwork() && isLoggedIn(); }

    // Of the login that lasts, or else of the last one.
    static bool isLoggedInViaGuest();
    static bool isLoggedInViaGoogle();
    static bool isLoggedInViaFacebook();
    static bool hasSocialLogin() { return isLoggedInViaGoogle() || isLoggedInViaFacebook(); }
    static bool isSocialLogin(const std::string& playerId);  // neither a guest nor a computer player

    // Null before the first login; a logout leaves it.
    std::shared_ptr<CFriend> getMineInfo() const { return mineInfo_; }
    void setMineInfo(std::shared_ptr<CFriend> record) { mineInfo_ = std::move(record); }
    // The record's address, or "".
    std::string myJid() const;
    std::string myBareJid() const;
    bool isMe(const std::string& playerId) const;  // whatever the resource
    std::string getMyName() const;

    // Publishes the own card. The picture is a shipped file or a path, or "" for none.
    void setVcard(const std::string& nickname, const std::string& pictureFile) const;

    // The address holds the sign-in token: it is for the game's own pages only, and for no log.
    const std::string& getGoogleInfoForMainPlayer() const { return googleInfo_; }

    bool wasGuestBefore() const;  // before the last logout

    // The session has ended: each role forgets what it kept of it.
    Signal SignalLoggedOut;

private:
    friend class SessionRelay;  // the session's news
    void setPreviousHost();

    friend class SignIn;
    void setGoogleInfo(const std::string& address) { googleInfo_ = address; }

    std::shared_ptr<CFriend> mineInfo_;
    std::string googleInfo_;
    std::string previousHost_;
};

}  // namespace roles
