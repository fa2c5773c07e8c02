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

// Every dialog is made and removed here, at most one for each slot. They belong to the main layer; one that has lost
// its parent counts as absent. Without a running scene nothing is shown.
class Dialogs {
public:
    Dialogs(CurrentScreen& screen, OwnPlayer& me, GameConfig& config, const Banners& banners);

    // A message without a button, until nobody holds the notice any more. Of several the latest shows, and the scene's
    // end takes them all. To tie one to a request, let the closure that takes the reply hold it:
    //
    //     request<Task>(build, [this, notice = dialogs_.showMessageDialog(POPUP_TYPE::Message, "Loading")](...) {...});
    //
    // Asked for once more, it is the same one. Messages are not shown over the splash. A timed one hides the plain one
    // while it lasts.
    [[nodiscard]] Notice showMessageDialog(POPUP_TYPE type, const std::string& text);
    void showMessageDialogWithTimeout(POPUP_TYPE type, const std::string& text, int seconds);
    // A timed one, unless the text is empty. Over a question it would take the tap on the answer: there it is a banner.
    void showError(const std::string& text, int seconds = 3);
    void removeMessageDialogWithTimeout();

    // Whether what a dialog is about is still there. When it is gone, so is the dialog, and an answer comes too late.
    using Subject = std::function<bool()>;
    void closeWithout(DialogSlot slot, Subject subject);

    using Answer = MessageDialog::Answer;
    // A question, and a message with "OK". They wait in one line: the next shows when the one before it was answered or
    // has gone, if its subject is still there. Each is removed before it calls back, and asking again adds no second
    // one. One about the table that the player is at is given table_.presence().
    void confirm(POPUP_TYPE type, const std::string& text, const std::string& positive, const std::string& negative,
                 Answer onAnswer = nullptr, Subject subject = nullptr);
    void acknowledge(const std::string& text, std::function<void()> onPress = nullptr,
                     const std::string& buttonFrame = {});
    // Both look at what is open and at what waits: of this type, or of all types.
    bool isAsked(std::optional<POPUP_TYPE> type = {}) const;
    void removeInputDialog(std::optional<POPUP_TYPE> type = {});
    void removePopupOneButton();

    // For the back key, which also reaches the screen behind an open question: this one comes at once, over that.
    void askToQuit(std::function<void()> quit, const Subject& subject = nullptr,
                   const std::string& text = "Are you sure, you want to quit?");

    void showloginDialog(bool flag, const std::string& text);
    void removeLoginDialog() { closeDialog(DialogSlot::Login); }

    void showEditGuestNameDialog();
    // The player has answered. Publishes the name, which is the present one when empty, with the picture.
    void removeEditGuestNameDialog(const std::string& name = {}, const std::string& avatarPath = {});

    void removePromotionsDialog() { closeDialog(DialogSlot::Promotions); }

    void showGetEnergyByInviteLayer() { makeDialog(DialogSlot::EnergyByInvite); }
    void removeGetEnergyByInviteDialog() { closeDialog(DialogSlot::EnergyByInvite); }
    // That dialog shows its loading icon from the launch until the list of friends has come.
    bool areInvitesLoading() const { return inviteLoadingFlags_; }
    void setInvitesLoading(bool loading);
    void refreshInvites();  // if it is open, it shows the friends that there are by now

    void removeInfoDialog();
    void removePartyDialog() { closeDialog(DialogSlot::Party); }
    void removePartyInfoDialog() { closeDialog(DialogSlot::PartyInfo); }

    void resetPopUpWhenSwitchingScenes();
    void removeDialogsOfSession();   // at a logout; an open question stays, as does that for a name
    void removePopupDialogsIfAny();  // all, at once

    // By slot, each with the interface that is named there. These three give null when there is no such dialog, none
    // that is visible, or none can be made.
    template <class T = Dialog>
    T* findDialog(DialogSlot slot) const {
        return dynamic_cast<T*>(heldDialog(slot));
    }
    Dialog* findVisibleDialog(DialogSlot slot) const;
    template <class T = Dialog>
    T* openDialog(DialogSlot slot) {  // the one that is there, else a new one
        makeDialog(slot);
        return findDialog<T>(slot);
    }
    void dismissDialog(DialogSlot slot);  // as the player leaves it: nothing is published
    void closeDialog(DialogSlot slot);    // with its animation
    void dropDialog(DialogSlot slot);     // at once, and nothing is saved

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
        std::string positive;  // or the picture of the only button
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
    std::vector<std::weak_ptr<const NoticeText>> notices_;  // the latest comes last
    std::deque<Question> questions_;  // the first is open, or will be when the player has decided about quitting
    bool inviteLoadingFlags_ = true;
    const quobi::MainThreadLink mainThread_;

public:  // Spare: nothing calls these.
    void showPromotionDialog(const std::string& pictureUrl, const std::string& link);
};

}  // namespace roles
