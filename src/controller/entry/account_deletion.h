#pragma once

#include <functional>
#include <memory>
#include <string>

#include "controller/role.h"

struct AccountDeletionRequest;

namespace roles {

// Requests the deletion of the account, cancels it, and shows a countdown while a deletion is pending. The server sends
// the texts of most dialogs and the links of their buttons. Main thread only.
class AccountDeletion : private Role {
public:
    using RequestPtr = std::shared_ptr<const AccountDeletionRequest>;

    explicit AccountDeletion(const CommonRoles& commonRoles);

    static std::string humanReadableTimeFromMillisecond(double milliseconds);  // returns for example "2d 07h 33m 20s"

    // Sets the function that executes the links of the dialog buttons. DeepLinks provides this function.
    void setLinkHandler(std::function<void(const std::string& link)> handler) { linkHandler_ = std::move(handler); }

private:
    friend class SessionRelay;  // calls the private event handlers
    void onAccountDeleteRequested(RequestPtr deletionRequest);

    friend class DeepLinks;
    // Asks for confirmation, because any other app can open the link that deletes the account.
    void askWhetherToDeleteAccount();
    void sendDeleteAccountRequest(bool cancelDeletion);

    void askToConfirmDeletion(RequestPtr deletionRequest);
    void onDeletionCancelled(const std::string& message);
    void reportDeletionOutcome(const std::string& text);
    void showPendingDeletionDialog();

    std::function<void(const std::string& link)> linkHandler_ = [](const std::string&) {};
    RequestPtr accountDeletionRequest_;  // the server's latest description of the pending deletion, or null
    const std::function<bool()> isPending_ = [this] { return accountDeletionRequest_ != nullptr; };

public:  // The rest of this class is unused so far, but kept for later features.
    RequestPtr getAccountDeletionrequestData() const { return accountDeletionRequest_; }
};

}  // namespace roles
