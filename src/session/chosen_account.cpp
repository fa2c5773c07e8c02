#include "session/chosen_account.h"

#include "engine/device/protected_store.h"
#include "engine/device/settings.h"
#include "platform/settings_keys.h"

using engine::protectedStore;
using engine::settings;

// Reads the selected account from the settings. Returns the guest account if the token of the Google account is
// missing, because a login with Google needs the token.
ChosenAccount::Account ChosenAccount::Chosen() {
    const std::string login = settings().getText(keys::kLogin);
    if (login == keys::kFacebook) return {.kind = Kind::Facebook};
    const std::string token = protectedStore().get(keys::kGoogleToken);
    if (login != keys::kGoogle || token.empty()) return {};
    return {.kind = Kind::Google, .google_user_id = settings().getText(keys::kGoogleUserId), .google_token = token};
}

void ChosenAccount::ChooseGuest() { Choose("", ""); }

bool ChosenAccount::ChooseGoogle(const std::string& user_id, const std::string& token) {
    const Account before = Played();
    if (Choose(user_id, token)) return true;
    Choose(before.google_user_id, before.google_token);
    return false;
}

// Selects the guest account if the token is empty. Returns false if the selection could not be written to the disk.
bool ChosenAccount::Choose(const std::string& google_user_id, const std::string& google_token) {
    leaving_ = Played();
    const bool is_guest = google_token.empty();
    settings().setText(keys::kLogin, is_guest ? keys::kGuest : keys::kGoogle);
    if (is_guest) settings().setText(keys::kGuestLogin, keys::kGuest);
    settings().setText(keys::kGoogleUserId, google_user_id);
    protectedStore().set(keys::kGoogleToken, google_token);
    protectedStore().set(keys::kFacebookToken, "");
    KeepCredentials("", "");
    return protectedStore().flush() && settings().flush();
}

// Selects the guest account, unless a Google account with a token is selected. Emits SignalAccountChanged if the
// current account changes. A new token for the same Google account is not such a change.
void ChosenAccount::PlayChosen() {
    if (Chosen().kind != Kind::Google) ChooseGuest();
    const Account before = Played();
    leaving_.reset();
    const Account now = Played();
    if (now.kind != before.kind || now.google_user_id != before.google_user_id) SignalChanged();
}

void ChosenAccount::OnLoggedIn() {
    if (kind() != Kind::Guest) settings().setText(keys::kGuestLogin, "");
}

bool ChosenAccount::IsOnTrial() const {
    return kind() != Kind::Guest && settings().getText(keys::kGuestLogin) == keys::kGuest;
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
