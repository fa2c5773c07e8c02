/*
 * Answers who is playing from two sources: the running app's session, for the type of account and
 * the login, and playerRecord_, for the JID and the name. The two can disagree for a while, since
 * the account type is known before a record has been set. Every access to the record copes with
 * null, so callers get "" or a fallback name before the login.
 */
#include "controller/base/own_player.h"

#include "engine/device/settings.h"
#include "platform/deployment_config.h"
#include "platform/device/device_helper.h"
#include "platform/settings_keys.h"
#include "session/main_app.h"
#include "table/bare_jid.h"
#include "talk/base64.h"
#include "talk/url_encode.h"

namespace roles {
namespace {

using Account = AccountSelection::Kind;

// Without a main app this is false for every kind, so "not a guest" does not imply a social login.
bool isCurrentAccount(Account kind) { return g_mainApp && g_mainApp->account().kind() == kind; }

}  // namespace

bool OwnPlayer::hasNetwork() { return quobi::DeviceHelper::getInstance()->IsNetworkAvailable(); }
bool OwnPlayer::isLoggedIn() { return g_mainApp && g_mainApp->GetJabber().IsLoggedIn(); }

bool OwnPlayer::isLoggedInViaGuest() { return isCurrentAccount(Account::Guest); }
bool OwnPlayer::isLoggedInViaGoogle() { return isCurrentAccount(Account::Google); }
bool OwnPlayer::isLoggedInViaFacebook() { return isCurrentAccount(Account::Facebook); }

bool OwnPlayer::isSocialLogin(const std::string& playerId) {
    const std::string domain = buzz::Jid(playerId).domain();
    return domain.find("bot.") == std::string::npos && domain.find("guest.") == std::string::npos;
}

std::string OwnPlayer::myJid() const { return playerRecord_ ? playerRecord_->GetJid().Str() : ""; }
std::string OwnPlayer::myBareJid() const { return playerRecord_ ? playerRecord_->GetJid().BareJid().Str() : ""; }

bool OwnPlayer::isMe(const std::string& playerId) const { return isSameBareJid(myJid(), playerId); }

// If no name is known, returns "Guest" and not the device's id, because that id is the guest's password.
std::string OwnPlayer::getMyName() const {
    if (playerRecord_ && !playerRecord_->GetFriendName().empty()) return playerRecord_->GetFriendName();
    const engine::Settings& settings = engine::settings();
    // A Facebook name left in the settings is skipped for a guest, who then gets the stored
    // nickname or "Guest".
    std::string name = isLoggedInViaGuest() ? "" : settings.getText(keys::kFacebookName);
    if (name.empty()) name = settings.getText(keys::kGuestNickName);
    return name.empty() ? "Guest" : name;
}

void OwnPlayer::setVcard(const std::string& nickname, const std::string& pictureFile) const {
    if (!g_mainApp) return;
    VCardInfoStrt card{.nickname = nickname};
    if (playerRecord_) card.fb_id = playerRecord_->GetFriendId();
    if (!pictureFile.empty()) {
        card.avatar_path = engine::writableFolder();
        // The picture's bytes are binary, so they are encoded as text to fit into the XML of a
        // vCard.
        card.photo = talk_base::Base64Encode(engine::readFile(pictureFile));
    }
    g_mainApp->GetJabber().SetVCard(std::move(card));
}

std::string OwnPlayer::getGoogleInfoForMainPlayer() {
    // The token is escaped because a character such as "&" or "+" would otherwise change the
    // query.
    return "https://" + quobi::deploymentConfig().text("hosts", "google_accounts") +
           "/oauth2/v3/userinfo?access_token=" + talk_base::UrlEncodeString(g_mainApp->account().google_token());
}

void OwnPlayer::OnAccountChanged() {
    // Cleared before the signal, so that slots which call myJid() or getMineInfo() no longer see
    // the previous account.
    playerRecord_ = nullptr;
    SignalAccountChanged();
}

}  // namespace roles
