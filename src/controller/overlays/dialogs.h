#pragma once

#include <array>
#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "controller/base/notice.h"
#include "controller/screens/dialog.h"
#include "engine/core/object.h"
#include "platform/threads/main_thread_dispatcher.h"

namespace roles {

class Banners;
class CurrentScreen;
class GameConfig;
class OwnPlayer;

// Creates and removes all dialogs. Each kind of dialog has a slot, see DialogSlot, which holds at most one dialog. The
// dialogs are children of the main layer. A dialog without a parent counts as closed. Without a running scene no dialog
// is shown.
class Dialogs {
public:
    Dialogs(CurrentScreen& screen, OwnPlayer& me, GameConfig& config, const Banners& banners);

    // Shows a message without a button until the last copy of the returned notice is destroyed, the scene changes or
    // the login ends. If there are several such messages, only the latest is visible. To show a message until a reply
    // arrives, capture the notice in the reply handler:
    //
    //     request<Task>(build, [this, notice = dialogs_.showMessageDialog(POPUP_TYPE::Message, "Loading")](...) {...});
    //
    // Until the message ends, a second call with the same type and text returns the same notice. The splash screen
    // shows no messages. While a message with a timeout or the question of askToQuit is open, the messages without a
    // timeout are hidden.
    [[nodiscard]] Notice showMessageDialog(POPUP_TYPE type, const std::string& text);
    void showMessageDialogWithTimeout(POPUP_TYPE type, const std::string& text, int seconds);
    // Shows an error for some seconds, unless the text is empty. During the questions of a game, shows a banner instead
    // of a dialog, because a dialog could receive the tap on an answer.
    void showError(const std::string& text, int displaySeconds = 3);
    void removeMessageDialogWithTimeout();

    // Returns whether a dialog is still needed, for example whether the player is still at the table that it concerns.
    // As soon as this function returns false, the dialog closes.
    using RelevanceCheck = std::function<bool()>;
    void closeDialogWhenIrrelevant(DialogSlot slot, RelevanceCheck isRelevant);

    using AnswerHandler = MessageDialog::AnswerHandler;
    // askForConfirmation opens a dialog with two buttons, or with one if `negativeCaption` is empty. showOkMessage
    // opens a dialog with an "OK" button. These dialogs wait in one queue. The next dialog opens when the previous one
    // has been answered or removed. Dialogs that are not relevant any more are skipped. Each dialog closes before its
    // handler is called. A dialog of the same kind with the same text replaces the earlier one. For a dialog about the
    // current table, pass CurrentTable::makeSameTableCheck() as `isRelevant`.
    void askForConfirmation(POPUP_TYPE type, const std::string& text, const std::string& positiveCaption,
                            const std::string& negativeCaption, AnswerHandler onAnswer = nullptr,
                            RelevanceCheck isRelevant = nullptr);
    void showOkMessage(const std::string& text, std::function<void()> onPress = nullptr,
                       const std::string& buttonPictureName = {});
    // hasPendingDialog searches all dialogs in this queue. removeInputDialog removes only those of askForConfirmation,
    // and removePopupOneButton only those of showOkMessage. The open dialog is included. Without a type, all types are
    // included.
    bool hasPendingDialog(std::optional<POPUP_TYPE> type = {}) const;
    void removeInputDialog(std::optional<POPUP_TYPE> type = {});
    void removePopupOneButton();

    // Asks whether to quit the program or the game, for example after the back key. This dialog does not wait in the
    // queue, because the back key also works while another dialog is open.
    void askToQuit(std::function<void()> onConfirmed, const RelevanceCheck& isRelevant = nullptr,
                   const std::string& text = "Are you sure, you want to quit?");

    void showloginDialog(bool flag, const std::string& text);
    void removeLoginDialog() { closeDialog(DialogSlot::Login); }

    void showEditGuestNameDialog();
    // Closes the dialog, and publishes a new name or a new picture. An empty name keeps the current name.
    void removeEditGuestNameDialog(const std::string& name = {}, const std::string& avatarPath = {});

    void removePromotionsDialog() { closeDialog(DialogSlot::Promotions); }

    void showGetEnergyByInviteLayer() { createDialogIfMissing(DialogSlot::EnergyByInvite); }
    void removeGetEnergyByInviteDialog() { closeDialog(DialogSlot::EnergyByInvite); }
    // The energy invite dialog shows a loading icon from the launch until the friend list has arrived.
    bool isFriendListLoading() const { return isFriendListLoading_; }
    void setFriendListLoading(bool loading);
    void refreshEnergyInviteDialog();  // does nothing if the dialog is not open

    void removeInfoDialog();
    void removePartyDialog() { closeDialog(DialogSlot::Party); }
    void removePartyInfoDialog() { closeDialog(DialogSlot::PartyInfo); }

    void resetPopUpWhenSwitchingScenes();
    // Removes the dialogs that end with a login. Keeps the confirmation, quit, party information and guest name
    // dialogs.
    void removeSessionDialogs();
    void removePopupDialogsIfAny();  // removes every dialog without animation

    // T is the interface of the dialog, for example MessageDialog: see DialogSlot. findDialog returns null if the
    // dialog is not open. findVisibleDialog also returns null if the dialog is hidden. openDialog returns null if the
    // dialog cannot be created.
    template <class T = Dialog>
    T* findDialog(DialogSlot slot) const {
        return dynamic_cast<T*>(attachedDialog(slot));
    }
    Dialog* findVisibleDialog(DialogSlot slot) const;
    template <class T = Dialog>
    T* openDialog(DialogSlot slot) {  // returns the open dialog, or creates one
        createDialogIfMissing(slot);
        return findDialog<T>(slot);
    }
    void dismissDialog(DialogSlot slot);       // closes the dialog like the back key
    void closeDialog(DialogSlot slot);         // runs the closing animation
    void removeDialogAtOnce(DialogSlot slot);  // removes the dialog without animation

private:
    Dialog* attachedDialog(DialogSlot slot) const;
    void createDialogIfMissing(DialogSlot slot);
    Dialog* releaseDialog(DialogSlot slot);
    void showLatestNotice();
    void clearNotices();

    struct QueuedDialog {
        DialogSlot slot;
        POPUP_TYPE type;
        std::string text;
        std::string positive;  // caption of the positive button, or picture of the "OK" button
        std::string negative;
        AnswerHandler onAnswer;
        RelevanceCheck isRelevant;

        bool isStillRelevant() const { return !isRelevant || isRelevant(); }
    };
    void enqueueDialog(QueuedDialog dialog);
    void showFirstQueuedDialog();
    void onQueuedDialogAnswered(bool positive);
    void removeQueuedDialogs(const std::function<bool(const QueuedDialog&)>& shouldRemove);
    void updateMessageVisibility();

    CurrentScreen& screen_;
    OwnPlayer& me_;
    GameConfig& config_;
    const Banners& banners_;
    std::array<engine::Weak<Dialog>, kDialogSlotCount> dialogSlots_;
    std::vector<std::weak_ptr<const NoticeText>> notices_;  // the latest is last
    // The first entry is the open dialog, or the dialog that opens next.
    std::deque<QueuedDialog> dialogQueue_;
    bool isFriendListLoading_ = true;
    const quobi::MainThreadDispatcher mainThread_;

public:  // The rest of this class is unused so far, but kept for later features.
    void showPromotionDialog(const std::string& pictureUrl, const std::string& link);
};

}  // namespace roles
