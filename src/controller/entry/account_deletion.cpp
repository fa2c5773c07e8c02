#include "controller/entry/account_deletion.h"

#include <algorithm>
#include <cstdio>

#include "controller/role_includes.h"
#include "platform/deployment_config.h"
#include "platform/device/game_helper.h"
#include "protocol/account/account_requests.h"
#include "session/main_app.h"

namespace roles {
namespace {

// The buttons of a dialog. The server sends them in this order and may omit them.
struct DialogButtons {
    explicit DialogButtons(const std::vector<PopUpButton>& buttons) {
        if (buttons.size() > 0) negative = buttons[0];
        if (buttons.size() > 1) positive = buttons[1];
    }

    PopUpButton negative;
    PopUpButton positive;
};

double secondsLeft(const AccountDeletionRequest& deletionRequest) {
    return deletionRequest.deadline - static_cast<double>(CMainApp::GetUTCTimeIntervalSince1970());
}

std::string textWithTimeLeft(const AccountDeletionRequest& deletionRequest) {
    std::string text = deletionRequest.message2;
    const std::string timeLeft = AccountDeletion::humanReadableTimeFromMillisecond(secondsLeft(deletionRequest) * 1000);
    GameHelper::getInstance()->replace(text, "time", timeLeft);
    return text;
}

}  // namespace

AccountDeletion::AccountDeletion(const CommonRoles& commonRoles) : Role(commonRoles) {
    me_.SignalAccountChanged.connect([this] { accountDeletionRequest_ = nullptr; });
}

std::string AccountDeletion::humanReadableTimeFromMillisecond(double milliseconds) {
    constexpr double kMaxMilliseconds = 1e18;  // still fits into 64 bits
    const long long seconds = static_cast<long long>(std::clamp(milliseconds, 0.0, kMaxMilliseconds)) / 1000;
    const long long days = seconds / 86400;
    char time[32];
    std::snprintf(time, sizeof time, "%02lldh %02lldm %02llds", seconds / 3600 % 24, seconds / 60 % 60, seconds % 60);
    if (days == 0) return time;
    return (days == 1 ? "01" : std::to_string(days)) + "d " + time;
}

// Opens a confirmation dialog. During a game, the dialog waits until the player is back at the game selection, because
// they might tap "Yes" by accident. At the game selection, closes all open panels first, because an open panel would
// delay the dialog.
void AccountDeletion::askWhetherToDeleteAccount() {
    if (screen_.getCurrentMenuOfParallax() == MenuType::GameSelection) panels_.hideAnyOpenLayers();
    popUpQueue_.openWhenPlayerIsFree("whether to delete the account", [this] {
        dialogs_.askForConfirmation(POPUP_TYPE::Confirm, "Are you sure, you want to delete your account?", "Yes", "No",
                                    [this](bool yes) {
                                        if (yes) sendDeleteAccountRequest(false);
                                    });
    });
}

void AccountDeletion::sendDeleteAccountRequest(bool cancelDeletion) {
    const buzz::Jid service(quobi::deploymentConfig().serviceDomain("accounts"));
    request<game_tasks::DeleteAccountRequestNotifierTask>(
        [service, cancelDeletion](auto& task) { task.RequestDeleteAccount(service, cancelDeletion); },
        [this, cancelDeletion, notice = dialogs_.showMessageDialog(POPUP_TYPE::Message, "Processing...")](
            bool ok, AccountDeletionRequest& reply) {
            if (!ok) {
                reportDeletionOutcome(reply.error.empty() ? "Please try again later" : reply.error);
                if (cancelDeletion) onAccountDeleteRequested(accountDeletionRequest_);
            } else if (reply.reject) {
                onDeletionCancelled(reply.message1);
            } else {
                askToConfirmDeletion(std::make_shared<AccountDeletionRequest>(std::move(reply)));
            }
        });
    // The deletion stays pending until the server confirms the cancellation. If the request ends without a
    // confirmation, the dialog about the pending deletion opens again.
    if (cancelDeletion) onAccountDeleteRequested(accountDeletionRequest_);
}

// Called when the server has accepted the request to delete the account. Opens a dialog that asks the player to confirm
// the deletion. If the player has joined a game since the request was sent, the dialog waits until they are back at the
// game selection.
void AccountDeletion::askToConfirmDeletion(RequestPtr deletionRequest) {
    accountDeletionRequest_ = deletionRequest;
    popUpQueue_.openWhenPlayerIsFree(
        "whether to confirm the deletion", [this, deletionRequest = std::move(deletionRequest)] {
            const DialogButtons buttons(deletionRequest->button1);
            const auto onAnswer = [this, deletionRequest, link = buttons.positive.actionlink](bool positive) {
                if (positive) {
                    linkHandler_(link);
                } else {
                    onAccountDeleteRequested(deletionRequest);
                }
            };
            dialogs_.askForConfirmation(POPUP_TYPE::Confirm, deletionRequest->message1, buttons.positive.buttontext,
                                        buttons.negative.buttontext, onAnswer, isPending_);
        });
}

void AccountDeletion::onDeletionCancelled(const std::string& message) {
    accountDeletionRequest_ = nullptr;
    if (!message.empty()) reportDeletionOutcome(message);
}

void AccountDeletion::reportDeletionOutcome(const std::string& text) {
    popUpQueue_.openWhenPlayerIsFree(
        "deletion: " + text, [this, text] { dialogs_.askForConfirmation(POPUP_TYPE::Confirm, text, "OK", ""); });
}

void AccountDeletion::onAccountDeleteRequested(RequestPtr deletionRequest) {
    accountDeletionRequest_ = std::move(deletionRequest);
    if (accountDeletionRequest_)
        popUpQueue_.openWhenPlayerIsFree("account deletion", [this] { showPendingDeletionDialog(); });
}

void AccountDeletion::showPendingDeletionDialog() {
    if (!accountDeletionRequest_) return;
    const DialogButtons buttons(accountDeletionRequest_->button2);
    const auto onAnswer = [this, buttons](bool positive) {
        linkHandler_(positive ? buttons.positive.actionlink : buttons.negative.actionlink);
    };
    dialogs_.askForConfirmation(POPUP_TYPE::Confirm, textWithTimeLeft(*accountDeletionRequest_),
                                buttons.positive.buttontext, buttons.negative.buttontext, onAnswer, isPending_);
    auto* dialog = dialogs_.findDialog<MessageDialog>(DialogSlot::Input);
    if (!dialog) return;
    const auto showWholeText = [this, dialog] {
        if (accountDeletionRequest_) dialog->setMessageLabel(textWithTimeLeft(*accountDeletionRequest_));
    };
    showWholeText();
    dialog->node().schedule("time left", 1, showWholeText);
}

}  // namespace roles
