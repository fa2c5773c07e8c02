#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "talk/sigslot.h"

// Stores which account the player has selected on this device: the guest account or a Google account. Only this class
// writes these settings.
//
// A selection is saved immediately, because the program may end at any moment. It takes effect at the next login. Until
// then the previous account stays the current one, so that data of the old login is not assigned to the new account.
// Owned by CMainApp. Main thread only.
class AccountSelection {
public:
    enum class Kind { Guest, Google, Facebook };

    // These functions describe the current account.
    Kind kind() const { return CurrentAccount().kind; }
    std::string google_user_id() const { return CurrentAccount().google_user_id; }
    std::string google_token() const { return CurrentAccount().google_token; }

    void SelectGuestAccount();
    // Returns false if the selection cannot be saved, for example because the disk is full. In this case, selects the
    // current account again.
    bool SelectGoogleAccount(const std::string& user_id, const std::string& token);
    void OnLoggedIn();
    // Returns whether the current account is no guest, and has not logged in since the guest account was last selected.
    bool IsAwaitingFirstLogin() const;
    // Returns whether the server may refuse the Google token only because it has expired. This is false for a new token
    // until the next successful login, but at most for half an hour after its request. So a token that is refused again
    // immediately is not renewed again. `now_ms` is the current talk_base::Time().
    bool MayGoogleTokenHaveExpired(std::uint64_t now_ms) const;
    // Replaces the token of the current Google account with a new one, which was requested at this talk_base::Time().
    // If the new token cannot be saved, the server refuses the old one after the next start of the program, and the
    // token is renewed again.
    void SaveGoogleToken(const std::string& token, std::uint64_t requested_at_ms);
    void RemoveFacebookAccount();
    // Makes the selected account the current one. Do not call this during a login.
    void ApplySelection();
    // Saves a user name and password, which CMainApp reads at the next start of the program.
    void SaveCredentials(const std::string& user, const std::string& password);

    sigslot::signal<> SignalAccountChanged;

private:
    struct Account {
        Kind kind = Kind::Guest;
        std::string google_user_id;
        std::string google_token;
    };

    static Account SelectedAccount();
    Account CurrentAccount() const { return account_in_use_ ? *account_in_use_ : SelectedAccount(); }
    bool Select(const std::string& google_user_id, const std::string& google_token);

    // the previous account, which stays in use from a selection until ApplySelection()
    std::optional<Account> account_in_use_;
    // the time at which the token was requested, from SaveGoogleToken() until the next successful login
    std::optional<std::uint64_t> token_requested_at_ms_;
};
