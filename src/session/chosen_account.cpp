#include "session/chosen_account.h"

#include "engine/device/protected_store.h"
#include "engine/device/settings.h"
#include "platform/settings_keys.h"

using engine::protectedStore;
using engine::settings;

// Without its token nobody can be let in as a player of Google.
ChosenAccount::Kind ChosenAccount::kind() const {
    const std::string login = settings().getText(keys::kLogin);
    if (login == keys::kFacebook) return Kind::Facebook;
    return login == keys::kGoogle && !google_token().empty() ? Kind::Google : Kind::Guest;
}

std::string ChosenAccount::google_user_id() const { return settings().getText(keys::kGoogleUserId); }
std::string ChosenAccount::google_token() const { return protectedStore().get(keys::kGoogleToken); }

void ChosenAccount::ChooseGuest() { Choose(keys::kGuest, "", ""); }

void ChosenAccount::ChooseGoogle(const std::string& user_id, const std::string& token) {
    Choose(keys::kGoogle, user_id, token);
}

void ChosenAccount::Choose(const std::string& login, const std::string& google_user_id,
                           const std::string& google_token) {
    const std::string before = Identity();
    settings().setText(keys::kLogin, login);
    settings().setText(keys::kGuestLogin, login == keys::kGuest ? keys::kGuest : "");
    settings().setText(keys::kGoogleUserId, google_user_id);
    protectedStore().set(keys::kGoogleToken, google_token);
    protectedStore().set(keys::kFacebookToken, "");
    if (Identity() == before) return;
    KeepCredentials("", "");
    SignalChanged();
}

// A new token of the same player makes no other account.
std::string ChosenAccount::Identity() const {
    return std::to_string(static_cast<int>(kind())) + (kind() == Kind::Google ? google_user_id() : "");
}

void ChosenAccount::ForgetFacebook() {
    if (settings().getText(keys::kFacebookUserId).empty()) return;
    for (const char* key : {keys::kFacebookUserId, keys::kFacebookAccountId, keys::kFacebookExpiration,
                            keys::kFacebookRefresh, keys::kFacebookLoginType}) {
        settings().setText(key, "");
    }
    protectedStore().set(keys::kFacebookToken, "");
}

void ChosenAccount::KeepCredentials(const std::string& user, const std::string& password) {
    protectedStore().set(keys::kUser, user);
    protectedStore().set(keys::kPassword, password);
}
