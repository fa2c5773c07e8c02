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
#include "platform/threads/main_thread_link.h"

namespace roles {

class Banners;
class CurrentScreen;
class GameConfig;
class OwnPlayer;

// Creates and removes all dialogs, at most one for each slot. The dialogs are children of the main layer. A dialog
// without a parent counts as closed. Without a running scene no dialog is shown.
class Dialogs {
public:
    Dialogs(CurrentScreen& screen, OwnPlayer& me, GameConfig& config, const Banners& banners);

    // Shows a message without a button until the last copy of the returned notice is destroyed or the scene ends. If
    // there are several such messages, only the latest is visible. To show a message until a reply arrives, capture the
    // notice in the reply handler:
    //
    //     request<Task>(build, [this, notice = dialogs_.showMessageDialog(POPUP_TYPE::Message, "Loading")](...) {...});
    //
    // A second call with the same type and text returns the same notice. The splash screen shows no messages. While a
    // message with a timeout is open, the messages without a timeout are hidden.
    [[nodiscard]] Notice showMessageDialog(POPUP_TYPE type, const std::string& text);
    void showMessageDialogWithTimeout(POPUP_TYPE type, const std::string& text, int seconds);
    // Shows an error for some seconds, unless the text is empty. During a game, shows a banner instead of a dialog,
    // because a dialog could receive the tap on an answer.
    void showError(const std::string& text, int seconds = 3);
    void removeMessageDialogWithTimeout();

    // Returns whether the subject of a dialog still exists. As soon as this function returns false, the dialog closes.
    // An answer that comes too late is ignored.
    using Subject = std::function<bool()>;
    void closeWithout(DialogSlot slot, Subject subject);

    using Answer = MessageDialog::Answer;
    // askForConfirmation opens a dialog with two buttons, and showOkMessage opens a dialog with an "OK" button. These
    // dialogs wait in one queue. The next dialog opens when the previous one has been answered or removed. Dialogs that
    // are not relevant any more are skipped. Each dialog closes before its handler is called. A dialog with the same
    // text replaces the earlier one. For a dialog about the current table, pass CurrentTable::makeSameTableCheck() as
    // `isRelevant`.
    void confirm(POPUP_TYPE type, const std::string& text, const std::string& positive, const std::string& negative,
                 Answer onAnswer = nullptr, Subject subject = nullptr);
    void acknowledge(const std::string& text, std::function<void()> onPress = nullptr,
                     const std::string& buttonFrame = {});
    // These apply to the open dialog and to the dialogs in the queue. Without a type, they apply to all types.
    bool isAsked(std::optional<POPUP_TYPE> type = {}) const;
    void removeInputDialog(std::optional<POPUP_TYPE> type = {});
    void removePopupOneButton();

    // Asks whether to quit when the player presses the back key. This dialog does not wait in the queue, because the
    // back key also works while another dialog is open.
    void askToQuit(std::function<void()> quit, const Subject& subject = nullptr,
                   const std::string& text = "Are you sure, you want to quit?");

    void showloginDialog(bool flag, const std::string& text);
    void removeLoginDialog() { closeDialog(DialogSlot::Login); }

    void showEditGuestNameDialog();
    // Closes the dialog after the player has answered, and publishes the name and the picture. An empty name keeps the
    // current name.
    void removeEditGuestNameDialog(const std::string& name = {}, const std::string& avatarPath = {});

    void removePromotionsDialog() { closeDialog(DialogSlot::Promotions); }

    void showGetEnergyByInviteLayer() { makeDialog(DialogSlot::EnergyByInvite); }
    void removeGetEnergyByInviteDialog() { closeDialog(DialogSlot::EnergyByInvite); }
    // The energy invite dialog shows a loading icon from the launch until the friend list has arrived.
    bool areInvitesLoading() const { return inviteLoadingFlags_; }
    void setInvitesLoading(bool loading);
    void refreshInvites();  // updates the friends in the energy invite dialog, if it is open

    void removeInfoDialog();
    void removePartyDialog() { closeDialog(DialogSlot::Party); }
    void removePartyInfoDialog() { closeDialog(DialogSlot::PartyInfo); }

    void resetPopUpWhenSwitchingScenes();
    // Called at a logout. Keeps the confirmation, party information and guest name dialogs.
    void removeDialogsOfSession();
    void removePopupDialogsIfAny();  // removes every dialog without animation

    // T is the interface of the dialog, for example MessageDialog: see DialogSlot. findDialog returns null if the
    // dialog is not open. findVisibleDialog also returns null if the dialog is hidden. openDialog returns null if the
    // dialog cannot be created.
    template <class T = Dialog>
    T* findDialog(DialogSlot slot) const {
        return dynamic_cast<T*>(heldDialog(slot));
    }
    Dialog* findVisibleDialog(DialogSlot slot) const;
    template <class T = Dialog>
    T* openDialog(DialogSlot slot) {  // returns the open dialog, or creates one
        makeDialog(slot);
        return findDialog<T>(slot);
    }
    void dismissDialog(DialogSlot slot);  // closes the dialog as if the player had cancelled it
    void closeDialog(DialogSlot slot);    // runs the closing animation
    void dropDialog(DialogSlot slot);     // removes the dialog without animation

private:
    Dialog* heldDialog(DialogSlot slot) const;
    void makeDialog(DialogSlot slot);
    Dialog* takeDialog(DialogSlot slot);
    void showLatestNotice();
    void forgetNotices();

    struct Question {
        DialogSlot slot;
        POPUP_TYPE type;
        std::string text;
        std::string positive;  // caption of the positive button, or picture of the only button
        std::string negative;
        Answer onAnswer;
        Subject subject;

        bool isDue() const { return !subject || subject(); }
    };
    void ask(Question question);
    void showFirstQuestion();
    void answer(bool positive);
    void removeQuestions(const std::function<bool(const Question&)>& which);
    void showMessageUnlessCovered();

    CurrentScreen& screen_;
    OwnPlayer& me_;
    GameConfig& config_;
    const Banners& banners_;
    std::array<engine::Weak<Dialog>, kDialogSlots> dialogSlots_;
    std::vector<std::weak_ptr<const NoticeText>> notices_;  // the latest is last
    // The first entry is the open dialog. While the quit dialog is open, the first entry may be waiting for that dialog
    // to close.
    std::deque<Question> questions_;
    bool inviteLoadingFlags_ = true;
    const quobi::MainThreadLink mainThread_;

public:  // The rest of this class is unused so far, but kept for later features.
    void showPromotionDialog(const std::string& pictureUrl, const std::string& link);
};

}  // namespace roles
