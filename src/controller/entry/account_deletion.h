#pragma once

#include <functional>
#include <memory>
#include <string>

#include "controller/role.h"

struct AccountDeletionRequest;
class Dialog;

namespace roles {

// Asks for the account to be deleted, or takes that back, and counts down while a deletion is pending. The server
// writes the dialogs; their buttons carry links. Main thread only.
class AccountDeletion : private Role {
public:
    using Notice = std::shared_ptr<const AccountDeletionRequest>;

    explicit AccountDeletion(const Basics& basics) : Role(basics) {}

    void sendDeleteAccountRequest(bool reject);  // true keeps the account

    // The server's word of a pending deletion. The lobby reminds of it at each visit, until the player has answered.
    void onAccountDeleteRequested(Notice notice);
    void remindOfAccountDeletion();
    Notice getAccountDeletionrequestData() const { return accountDeletionRequest_; }  // what was shown last

    static std::string humanReadableTimeFromMillisecond(double milliseconds);  // "2d 07h 33m 20s"

    // For the role that knows links, which stands above this one.
    void followButtonLinksWith(std::function<void(const std::string& link)> follow) { followLink_ = std::move(follow); }

private:
    void askToConfirm(Notice reply);
    void onWithdrawn(const std::string& message);
    void reportDeletionOutcome(const std::string& text) const;
    void showDeletionNotice(Notice notice);
    void updateAccountDeletionMessage();
    Dialog* openNotice() const;

    std::function<void(const std::string& link)> followLink_ = [](const std::string&) {};
    Notice accountDeletionRequest_;
    Notice accountDeletionNotice_;  // null once it is answered
    engine::Weak<Dialog> noticeDialog_;
};

}  // namespace roles
