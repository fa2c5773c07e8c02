#pragma once

#include <string>

#include "controller/screens/popup_type.h"
#include "controller/screens/screen.h"
#include "engine/core/callback.h"

struct LoginDetailsStruct;
struct YarvelPlayerStruct;

// The kinds of dialogs, each with its interface. The controller holds at most one dialog of each kind.
enum class DialogSlot {
    Message,         // implements MessageDialog
    TimedMessage,    // implements MessageDialog
    Input,           // implements MessageDialog with one or two buttons
    OneButton,       // implements MessageDialog with one button
    Quit,            // implements MessageDialog; asks whether to quit the program or the game
    Info,            // implements ProfileDialog
    Login,           // implements LoginDialog
    Party,           // implements PartyDialog
    PartyInfo,       // implements PartyInfoDialog
    EnergyByInvite,  // implements EnergyInviteDialog
    EditGuestName,   // implements GuestNameDialog
    Promotions,      // implements PromotionDialog
};
inline constexpr int kDialogSlotCount = static_cast<int>(DialogSlot::Promotions) + 1;

// What happens if the player presses the back key while a dialog is open.
enum class BackKeyEffect {
    HandledByScreen,  // the screen behind the dialog handles the key
    None,
    ClosesDialog,
};

// How a dialog reacts to events, apart from its buttons and calls of the controller.
struct DialogBehavior {
    bool closesOnTouchOutside;
    BackKeyEffect backKeyEffect;
    bool closesOnPanelOpening;
};
constexpr DialogBehavior behaviorOf(DialogSlot slot) {
    switch (slot) {
        case DialogSlot::Message:
        case DialogSlot::TimedMessage:
        case DialogSlot::Input:  // a dialog that asks for a rating handles the back key itself
            return {false, BackKeyEffect::HandledByScreen, false};
        case DialogSlot::Quit:
            // If the player presses the key twice, the second press must not reach the screen behind the question.
            // That screen could then leave the table without an answer.
            return {false, BackKeyEffect::None, false};
        case DialogSlot::PartyInfo:
        case DialogSlot::EditGuestName:  // no panel may close this dialog, because the typed name would be lost
        case DialogSlot::Promotions:
            return {true, BackKeyEffect::ClosesDialog, false};
        case DialogSlot::OneButton:
        case DialogSlot::Info:
        case DialogSlot::Login:
        case DialogSlot::Party:
        case DialogSlot::EnergyByInvite:
            return {true, BackKeyEffect::ClosesDialog, true};
    }
    return {};
}

// A modal dialog. The controller creates it, adds it to the main layer and removes it.
class Dialog : public Screen {
public:
    virtual void removeDialogWithAnimation() = 0;
};

// A dialog with a text and up to two buttons.
class MessageDialog : public Dialog {
public:
    // Receives true for the positive button or the only button, and false for the negative one. The handler may remove
    // the dialog.
    using AnswerHandler = engine::Callback<bool>;

    virtual void setMessage(POPUP_TYPE type, const std::string& text) = 0;
    virtual POPUP_TYPE getPopUpType() const = 0;
    // Replaces the text, and enlarges the dialog if necessary. Unlike setMessage(), it does not shorten a long text.
    virtual void setMessageLabel(const std::string& text) = 0;
    virtual void showPositiveNegativeButtons(AnswerHandler onAnswer, const std::string& positive,
                                             const std::string& negative) = 0;
    virtual void showOneButtonPopup(AnswerHandler onPress, const std::string& buttonFrame) = 0;
};

class LoginDialog : public Dialog {
public:
    // `details` is null before the first configuration has arrived.
    virtual void showLoginPopupButtons(const LoginDetailsStruct* details, bool isInfoOnly, const std::string& text) = 0;
};

class PartyDialog : public Dialog {
public:
    virtual void setNearbySearchEnabled(bool enabled) = 0;
};

class PartyInfoDialog : public Dialog {
public:
    virtual void setNearbyCheckBox(bool ticked) = 0;
};

// Shows the profile of a player. The dialog is empty until the player's record arrives.
class ProfileDialog : public Dialog {
public:
    virtual void updateProfileInfo(const YarvelPlayerStruct& player) = 0;
    virtual void updateProfileScrollView() = 0;
};

class EnergyInviteDialog : public Dialog {
public:
    virtual void showOrHideLoadingIcon(bool show) = 0;
};

class GuestNameDialog : public Dialog {
public:
    virtual void refreshPlayerAvatar() = 0;  // called when the local player's vCard has arrived
};

class PromotionDialog : public Dialog {
public:
    virtual void showPromotionDialog(const std::string& pictureUrl, const std::string& link) = 0;
};
