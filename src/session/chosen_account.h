#pragma once

#include <optional>
#include <string>

#include "talk/sigslot.h"

// Whose account is played on this device: the guest's, or that of a player of Google. It alone writes what the device
// remembers of that. A choice is written down at once, since the program may end at any moment, but the chosen account
// is played only from the next login on, so what a login still brings never reaches it. Owned by CMainApp. Main thread
// only.
class ChosenAccount {
public:
    enum class Kind { Guest, Google, Facebook };

    // Of the account that is played.
    Kind kind() const { return Played().kind; }
    std::string google_user_id() const { return Played().google_user_id; }
    std::string google_token() const { return Played().google_token; }

    void ChooseGuest();
    // False when the disk is full: after a restart it would be another account, so the one before stays.
    bool ChooseGoogle(const std::string& user_id, const std::string& token);
    void OnLoggedIn();
    // The server has yet to let the played account in: the last one was the guest.
    bool IsOnTrial() const;
    void ForgetFacebook();
    // The chosen one is played from now on. Between two logins only.
    void PlayChosen();
    // Of the login that is about to begin, for the next start.
    void KeepCredentials(const std::string& user, const std::string& password);

    // It is another account now.
    sigslot::signal<> SignalChanged;

private:
    struct Account {
        Kind kind = Kind::Guest;
        std::string google_user_id;
        std::string google_token;
    };

    static Account Chosen();
    Account Played() const { return leaving_ ? *leaving_ : Chosen(); }
    bool Choose(const std::string& google_user_id, const std::string& google_token);

    std::optional<Account> leaving_;  // still played, though the choice may have fallen on another
};
