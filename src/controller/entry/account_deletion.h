#pragma once

#include <functional>
#include <memory>
#include <string>

#include "controller/role.h"

struct AccountDeletionRequest;

namespace roles {

// Asks for the account to be deleted, or takes that back, and counts down while a deletion is pending. The server
// writes the dialogs; their buttons carry links. Main thread only.
class AccountDeletion : private Role {
public:
    using Notice = std::shared_ptr<const AccountDeletionRequest>;

    explicit AccountDeletion(const Basics& basics);

    static std::string humanReadableTimeFromMillisecond(double milliseconds);  // "2d 07h 33m 20s"

    // For the role that knows links, which stands above this one.
    void followButtonLinksWith(std::function<void(const std::string& link)> follow) { followLink_ = std::move(follow); }

private:
    friend class SessionRelay;  // the session's news
    void onAccountDeleteRequested(Notice notice);

    friend class DeepLinks;
    void askWhetherToDelete();                   // any application can send the link that leads here
    void sendDeleteAccountRequest(bool reject);  // true keeps the account

    void askToConfirm(Notice reply);
    void onWithdrawn(const std::string& message);
    void reportDeletionOutcome(const std::string& text);
    void showDeletionNotice();

    std::function<void(const std::string& link)> followLink_ = [](const std::string&) {};
    Notice accountDeletionRequest_;  // of the pending deletion, as the server described it last
    const std::function<bool()> isPending_ = [this] { return accountDeletionRequest_ != nullptr; };

public:  // Spare: nothing calls these.
    Notice getAccountDeletionrequestData() const { return accountDeletionRequest_; }
};

}  // namespace roles
