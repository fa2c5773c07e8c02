#include "controller/base/own_player.h"

#include "controller/base/stored_login.h"
#include "engine/device/settings.h"
#include "platform/deployment.h"
#include "platform/device/device_helper.h"
#include "platform/settings_keys.h"
#include "session/main_app.h"
#include "table/same_address.h"
#include "talk/base64.h"

namespace roles {
namespace {

std::string domainOf(std::string_view loginKind) { return quobi::deployment().text("domains", loginKind); }

bool livesIn(std::string_view loginKind) {
    return g_mainApp && g_mainApp->GetClientSettings().host == domainOf(loginKind);
}

}  // namespace

bool OwnPlayer::hasNetwork() { return quobi::DeviceHelper::getInstance()->IsNetworkAvailable(); }
bool OwnPlayer::isLoggedIn() { return g_mainApp && g_mainApp->GetJabber().IsLoggedIn(); }

bool OwnPlayer::isLoggedInViaGuest() { return livesIn("guest"); }
bool OwnPlayer::isLoggedInViaGoogle() { return livesIn("google"); }
bool OwnPlayer::isLoggedInViaFacebook() { return livesIn("default"); }

bool OwnPlayer::isSocialLogin(const std::string& playerId) {
    const std::string domain = buzz::Jid(playerId).domain();
    return domain.find("bot.") == std::string::npos && domain.find("guest.") == std::string::npos;
}

std::string OwnPlayer::myJid() const { return mineInfo_ ? mineInfo_->GetJid().Str() : ""; }
std::string OwnPlayer::myBareJid() const { return mineInfo_ ? mineInfo_->GetJid().BareJid().Str() : ""; }

bool OwnPlayer::isMe(const std::string& playerId) const { return sameAddress(myJid(), playerId); }

// Never made of the device's id, which is the guest's password: the session names every guest at the login.
std::string OwnPlayer::getMyName() const {
    if (mineInfo_ && !mineInfo_->GetFriendName().empty()) return mineInfo_->GetFriendName();
    const engine::Settings& settings = engine::settings();
    std::string name = isStoredAsGuest() ? "" : settings.getText(keys::kFacebookName);
    if (name.empty()) name = settings.getText(keys::kGuestNickName);
    return name.empty() ? "Guest" : name;
}

void OwnPlayer::setVcard(const std::string& nickname, const std::string& pictureFile) const {
    if (!g_mainApp) return;
    VCardInfoStrt card{.nickname = nickname};
    if (mineInfo_) card.fb_id = mineInfo_->GetFriendId();
    if (!pictureFile.empty()) {
        card.avatar_path = engine::writableFolder();
        card.photo = talk_base::Base64Encode(engine::readFile(pictureFile));
    }
    g_mainApp->GetJabber().SetVCard(std::move(card));
}

void OwnPlayer::setPreviousHost() { previousHost_ = g_mainApp->GetClientSettings().host; }

bool OwnPlayer::wasGuestBefore() const { return previousHost_ == domainOf("guest"); }

}  // namespace roles
