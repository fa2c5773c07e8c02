#pragma once

#include <memory>
#include <string>

#include "controller/base/signal.h"
#include "session/insistence.h"

class CFriend;

namespace roles {

// Who plays on this device, how that player is logged in, and whether the line is there.
class OwnPlayer {
public:
    static bool hasNetwork();
    static bool isLoggedIn();
    static bool isOnline() { return hasNetwork() && isLoggedIn(); }

    // By the account that is played, also while the line is cut.
    static bool isLoggedInViaGuest();
    static bool isLoggedInViaGoogle();
    static bool isLoggedInViaFacebook();
    static bool hasSocialLogin() { return isLoggedInViaGoogle() || isLoggedInViaFacebook(); }
    static bool isSocialLogin(const std::string& playerId);  // neither a guest nor a computer player

    // Null before the account's first login; a logout leaves it.
    std::shared_ptr<CFriend> getMineInfo() const { return mineInfo_; }
    void setMineInfo(std::shared_ptr<CFriend> record) { mineInfo_ = std::move(record); }
    // The record's address, or "".
    std::string myJid() const;
    std::string myBareJid() const;
    bool isMe(const std::string& playerId) const;  // whatever the resource
    std::string getMyName() const;

    // The server is being told whether a guest's winnings come to this account. Until it has answered, they may come at
    // any moment.
    void setAnswerToMigration(engine::Ref<Insistence> answer) { answerToMigration_ = std::move(answer); }
    bool isMigrating() const { return answerToMigration_ && !answerToMigration_->IsOver(); }

    // Publishes the own card. The picture is a shipped file or a path, or "" for none.
    void setVcard(const std::string& nickname, const std::string& pictureFile) const;

    // The address holds the sign-in token: it is for the game's own pages only, and for no log.
    static std::string getGoogleInfoForMainPlayer();

    // The line is gone: each role forgets what the next login asks for anew.
    Signal SignalLoggedOut;
    // The player has chosen another account, and is about to be logged out.
    Signal SignalLeaving;
    // Somebody else plays from now on: what belonged to the account before ends. Nobody is logged in.
    Signal SignalAccountChanged;

private:
    friend class SessionRelay;  // the session's news
    void OnAccountChanged();

    std::shared_ptr<CFriend> mineInfo_;
    engine::Ref<Insistence> answerToMigration_;
};

}  // namespace roles
