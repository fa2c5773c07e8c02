#pragma once

#include <string>

#include "talk/sigslot.h"

// Whose account is played on this device: the guest's, or that of a player of Google. It alone writes what the device
// remembers of that. It changes only between two logins, so what a login still brings never reaches the next account.
// Owned by CMainApp. Main thread only.
class ChosenAccount {
public:
    enum class Kind { Guest, Google, Facebook };

    Kind kind() const;
    std::string google_user_id() const;
    std::string google_token() const;

    void ChooseGuest();
    void ChooseGoogle(const std::string& user_id, const std::string& token);
    void ForgetFacebook();
    // Of the login that is about to begin, for the next start.
    void KeepCredentials(const std::string& user, const std::string& password);

    // It is another account now.
    sigslot::signal<> SignalChanged;

private:
    void Choose(const std::string& login, const std::string& google_user_id, const std::string& google_token);
    std::string Identity() const;
};
