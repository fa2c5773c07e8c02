#include "session/account_selection.h"

#include "engine/device/protected_store.h"
#include "engine/device/settings.h"
#include "platform/settings_keys.h"

using engine::protectedStore;
using engine::settings;

namespace {

// A token that was requested within this time is new. Google's tokens are valid for an hour.
constexpr std::uint64_t kNewTokenMilliseconds = 30 * 60 * 1000;

}  // namespace

// Reads the selected account from the settings. Returns the guest account if the token or the user ID of the Google
// account is missing. A login with Google needs the token, and all players without a user ID would share one account.
AccountSelection::Account AccountSelection::SelectedAccount() {
    const std::string login = settings().getText(keys::kLogin);
    if (login == keys::kFacebook) return {.kind = Kind::Facebook};
    const std::string token = protectedStore().get(keys::kGoogleToken);
    const std::string user_id = settings().getText(keys::kGoogleUserId);
    if (login != keys::kGoogle || token.empty() || user_id.empty()) return {};
    return {.kind = Kind::Google, .google_user_id = user_id, .google_token = token};
}

void AccountSelection::SelectGuestAccount() { Select("", ""); }

bool AccountSelection::SelectGoogleAccount(const std::string& user_id, const std::string& token) {
    const Account before = CurrentAccount();
    if (Select(user_id, token)) return true;
    Select(before.google_user_id, before.google_token);
    return false;
}

// Selects the guest account if the token is empty. Returns false if the selection could not be written to the disk.
bool AccountSelection::Select(const std::string& google_user_id, const std::string& google_token) {
    account_in_use_ = CurrentAccount();
    const bool is_guest = google_token.empty();
    settings().setText(keys::kLogin, is_guest ? keys::kGuest : keys::kGoogle);
    if (is_guest) settings().setText(keys::kGuestLogin, keys::kGuest);
    settings().setText(keys::kGoogleUserId, google_user_id);
    protectedStore().set(keys::kGoogleToken, google_token);
    protectedStore().set(keys::kFacebookToken, "");
    SaveCredentials("", "");
    return protectedStore().flush() && settings().flush();
}

// Selects the guest account, unless a Google account with a token is selected. Emits SignalAccountChanged if the
// current account changes. A new token for the same Google account is not such a change.
void AccountSelection::ApplySelection() {
    if (SelectedAccount().kind != Kind::Google) SelectGuestAccount();
    const Account before = CurrentAccount();
    account_in_use_.reset();
    const Account now = SelectedAccount();
    if (now.kind != before.kind || now.google_user_id != before.google_user_id) SignalAccountChanged();
}

void AccountSelection::OnLoggedIn() {
    token_requested_at_ms_.reset();
    if (kind() != Kind::Guest) settings().setText(keys::kGuestLogin, "");
}

bool AccountSelection::IsAwaitingFirstLogin() const {
    return kind() != Kind::Guest && settings().getText(keys::kGuestLogin) == keys::kGuest;
}

bool AccountSelection::MayGoogleTokenHaveExpired(std::uint64_t now_ms) const {
    const bool is_new = token_requested_at_ms_ && now_ms - *token_requested_at_ms_ < kNewTokenMilliseconds;
    return kind() == Kind::Google && !IsAwaitingFirstLogin() && !is_new;
}

void AccountSelection::SaveGoogleToken(const std::string& token, std::uint64_t requested_at_ms) {
    protectedStore().set(keys::kGoogleToken, token);
    token_requested_at_ms_ = requested_at_ms;
}

void AccountSelection::RemoveFacebookAccount() {
    if (settings().getText(keys::kFacebookUserId).empty()) return;
    for (const char* key : {keys::kFacebookUserId, keys::kFacebookAccountId, keys::kFacebookExpiration,
                            keys::kFacebookRefresh, keys::kFacebookLoginType}) {
        settings().setText(key, "");
    }
    protectedStore().set(keys::kFacebookToken, "");
}

void AccountSelection::SaveCredentials(const std::string& user, const std::string& password) {
    protectedStore().set(keys::kUser, user);
    protectedStore().set(keys::kPassword, password);
}
