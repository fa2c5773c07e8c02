#pragma once

#include <memory>
#include <string>

#include "controller/base/signal.h"
#include "session/persistent_request.h"

class CFriend;

namespace roles {

// Tells who plays on this device, with which type of account, and whether the player is online.
class OwnPlayer {
public:
    static bool hasNetwork();
    static bool isLoggedIn();
    static bool isOnline() { return hasNetwork() && isLoggedIn(); }

    // Tell which type of account is in use, also while the connection is lost.
    static bool isLoggedInViaGuest();
    static bool isLoggedInViaGoogle();
    static bool isLoggedInViaFacebook();
    static bool hasSocialLogin() { return isLoggedInViaGoogle() || isLoggedInViaFacebook(); }
    static bool isSocialLogin(const std::string& playerId);  // false for guests and computer players

    // Returns null until the current account has logged in. The record stays when the connection is lost.
    std::shared_ptr<CFriend> getMineInfo() const { return playerRecord_; }
    void setPlayerRecord(std::shared_ptr<CFriend> record) { playerRecord_ = std::move(record); }
    // Return the JID of the local player, or "" until the current account has logged in.
    std::string myJid() const;
    std::string myBareJid() const;
    bool isMe(const std::string& playerId) const;  // ignores the resource of the JID
    std::string getMyName() const;

    // Stores the request that tells the server whether to move a guest's winnings to this account. Until the server
    // replies, the winnings may arrive at any moment.
    void setGuestMigrationRequest(engine::Ref<PersistentRequest> request) {
        guestMigrationRequest_ = std::move(request);
    }
    bool isGuestMigrationPending() const { return guestMigrationRequest_ && !guestMigrationRequest_->IsFinished(); }

    // Publishes the vCard of the local player. `pictureFile` is the name of an asset, a path, or "" for no picture.
    void setVcard(const std::string& nickname, const std::string& pictureFile) const;

    // Returns a URL that contains the sign-in token. Give it only to the game's own pages, and never log it.
    static std::string getGoogleInfoForMainPlayer();

    // Emitted when a login has ended or failed, for example because the connection was lost. The roles then clear the
    // data of this login.
    Signal SignalLoggedOut;
    // Emitted when the player has chosen to change the account. A player who is logged in is logged out after this.
    Signal SignalChangingAccount;
    // Emitted when the game has changed to another account, which is not logged in yet. The roles then clear the data
    // of the previous account.
    Signal SignalAccountChanged;

private:
    friend class SessionRelay;  // calls the private event handlers
    void OnAccountChanged();

    std::shared_ptr<CFriend> playerRecord_;
    engine::Ref<PersistentRequest> guestMigrationRequest_;
};

}  // namespace roles
