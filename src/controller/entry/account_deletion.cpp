#include "controller/entry/account_deletion.h"

#include <algorithm>
#include <cstdio>

#include "controller/role_body.h"
#include "platform/deployment.h"
#include "platform/device/game_helper.h"
#include "protocol/account/account_requests.h"
#include "session/main_app.h"

namespace roles {
namespace {

// The buttons of a dialog. The server sends them in this order and may omit them.
struct Buttons {
    explicit Buttons(const std::vector<PopUpButton>& list) {
        if (list.size() > 0) negative = list[0];
        if (list.size() > 1) positive = list[1];
    }

    PopUpButton negative;
    PopUpButton positive;
};

double secondsLeft(const AccountDeletionRequest& notice) {
    return notice.deadline - static_cast<double>(CMainApp::GetUTCTimeIntervalSince1970());
}

std::string textWithTimeLeft(const AccountDeletionRequest& notice) {
    std::string text = notice.message2;
    const std::string left = AccountDeletion::humanReadableTimeFromMillisecond(secondsLeft(notice) * 1000);
    GameHelper::getInstance()->replace(text, "time", left);
    return text;
}

}  // namespace

AccountDeletion::AccountDeletion(const Basics& basics) : Role(basics) {
    me_.SignalAccountChanged.connect([this] { accountDeletionRequest_ = nullptr; });
}

std::string AccountDeletion::humanReadableTimeFromMillisecond(double milliseconds) {
    constexpr double kLongest = 1e18;  // still fits into 64 bits
    const long long seconds = static_cast<long long>(std::clamp(milliseconds, 0.0, kLongest)) / 1000;
    const long long days = seconds / 86400;
    char time[32];
    std::snprintf(time, sizeof time, "%02lldh %02lldm %02llds", seconds / 3600 % 24, seconds / 60 % 60, seconds % 60);
    if (days == 0) return time;
    return (days == 1 ? "01" : std::to_string(days)) + "d " + time;
}

// Opens a confirmation dialog. During a game, the dialog waits until the player is back at the game selection, because
// they might tap "Yes" by accident. At the game selection, closes all open panels first, so that the dialog opens at
// once.
void AccountDeletion::askWhetherToDelete() {
    if (screen_.getCurrentMenuOfParallax() == MenuType::GameSelection) panels_.hideAnyOpenLayers();
    news_.tell("whether to delete the account", [this] {
        dialogs_.confirm(POPUP_TYPE::Confirm, "Are you sure, you want to delete your account?", "Yes", "No",
                         [this](bool yes) {
                             if (yes) sendDeleteAccountRequest(false);
                         });
    });
}

void AccountDeletion::sendDeleteAccountRequest(bool reject) {
    const buzz::Jid service(quobi::deployment().text("domains", "accounts"));
    request<game_tasks::DeleteAccountRequestNotifierTask>(
        [service, reject](auto& task) { task.RequestDeleteAccount(service, reject); },
        [this, reject, notice = dialogs_.showMessageDialog(POPUP_TYPE::Message, "Processing...")](
            bool ok, AccountDeletionRequest& reply) {
            if (!ok) {
                reportDeletionOutcome(reply.error.empty() ? "Please try again later" : reply.error);
                if (reject) onAccountDeleteRequested(accountDeletionRequest_);
            } else if (reply.reject) {
                onWithdrawn(reply.message1);
            } else {
                askToConfirm(std::make_shared<AccountDeletionRequest>(std::move(reply)));
            }
        });
    // The deletion stays pending until the server confirms the cancellation. So the dialog about the pending deletion
    // opens again, and closes when the confirmation arrives.
    if (reject) onAccountDeleteRequested(accountDeletionRequest_);
}

// Called when the server has replied to the request to delete the account. Opens a dialog that asks the player to
// confirm the deletion. If the player has joined a game since the request was sent, the dialog waits until they are
// back at the game selection.
void AccountDeletion::askToConfirm(Notice reply) {
    accountDeletionRequest_ = reply;
    news_.tell("whether to confirm the deletion", [this, reply = std::move(reply)] {
        const Buttons buttons(reply->button1);
        const auto onAnswer = [this, reply, link = buttons.positive.actionlink](bool positive) {
            if (positive) {
                followLink_(link);
            } else {
                onAccountDeleteRequested(reply);
            }
        };
        dialogs_.confirm(POPUP_TYPE::Confirm, reply->message1, buttons.positive.buttontext, buttons.negative.buttontext,
                         onAnswer, isPending_);
    });
}

void AccountDeletion::onWithdrawn(const std::string& message) {
    accountDeletionRequest_ = nullptr;
    if (!message.empty()) reportDeletionOutcome(message);
}

void AccountDeletion::reportDeletionOutcome(const std::string& text) {
    news_.tell("deletion: " + text, [this, text] { dialogs_.confirm(POPUP_TYPE::Confirm, text, "OK", ""); });
}

void AccountDeletion::onAccountDeleteRequested(Notice notice) {
    accountDeletionRequest_ = std::move(notice);
    if (accountDeletionRequest_) news_.tell("account deletion", [this] { showDeletionNotice(); });
}

void AccountDeletion::showDeletionNotice() {
    if (!accountDeletionRequest_) return;
    const Buttons buttons(accountDeletionRequest_->button2);
    const auto onAnswer = [this, buttons](bool positive) {
        followLink_(positive ? buttons.positive.actionlink : buttons.negative.actionlink);
    };
    dialogs_.confirm(POPUP_TYPE::Confirm, textWithTimeLeft(*accountDeletionRequest_), buttons.positive.buttontext,
                     buttons.negative.buttontext, onAnswer, isPending_);
    auto* dialog = dialogs_.findDialog<MessageDialog>(DialogSlot::Input);
    if (!dialog) return;
    dialog->node().schedule("time left", 1, [this, dialog] {
        if (accountDeletionRequest_) dialog->setMessageLabel(textWithTimeLeft(*accountDeletionRequest_));
    });
}

}  // namespace roles
