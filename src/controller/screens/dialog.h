#pragma once

#include <string>

#include "controller/screens/popup_type.h"
#include "controller/screens/screen.h"
#include "engine/core/handler.h"

struct LoginDetailsStruct;
struct YarvelPlayerStruct;

// The controller holds at most one dialog for each of these.
enum class DialogSlot {
    Message,         // MessageDialog
    TimedMessage,    // MessageDialog
    Input,           // MessageDialog, with two buttons
    OneButton,       // MessageDialog
    Quit,            // MessageDialog, the back key's question
    Info,            // ProfileDialog
    Login,           // LoginDialog
    Party,           // PartyDialog
    PartyInfo,       // PartyInfoDialog
    EnergyByInvite,  // EnergyInviteDialog
    EditGuestName,   // GuestNameDialog
    Promotions,      // PromotionDialog
};
inline constexpr int kDialogSlots = static_cast<int>(DialogSlot::Promotions) + 1;

// What closes a dialog, besides its buttons and the controller.
struct DialogClosers {
    bool touchOutside;
    bool backKey;
    bool openedPanel;
};
constexpr DialogClosers closersOf(DialogSlot slot) {
    switch (slot) {
        case DialogSlot::Message:
        case DialogSlot::TimedMessage:
        case DialogSlot::Input:  // but the back key closes the question for a rating
        case DialogSlot::Quit:
            return {false, false, false};
        case DialogSlot::PartyInfo:
        case DialogSlot::EditGuestName:  // panels open by themselves too, and would take what has been typed
        case DialogSlot::Promotions:
            return {true, true, false};
        case DialogSlot::OneButton:
        case DialogSlot::Info:
        case DialogSlot::Login:
        case DialogSlot::Party:
        case DialogSlot::EnergyByInvite:
            return {true, true, true};
    }
    return {};
}

// A modal dialog. The controller makes it, adds it to the main layer and removes it; one that needs no more than that
// has no interface of its own.
class Dialog : public Screen {
public:
    virtual void removeDialogWithAnimation() = 0;
};

// A text, alone or with buttons.
class MessageDialog : public Dialog {
public:
    // True for the positive or the only button. It may remove the dialog.
    using Answer = engine::Handler<bool>;

    virtual void setMessage(POPUP_TYPE type, const std::string& text) = 0;
    virtual POPUP_TYPE getPopUpType() const = 0;
    virtual void setMessageLabel(const std::string& text) = 0;  // only the text changes
    virtual void showPositiveNegativeButtons(Answer onAnswer, const std::string& positive,
                                             const std::string& negative) = 0;
    virtual void showOneButtonPopup(Answer onPress, const std::string& buttonFrame) = 0;
};

class LoginDialog : public Dialog {
public:
    // The details are null before the first configuration.
    virtual void showLoginPopupButtons(const LoginDetailsStruct* details, bool onlyTells, const std::string& text) = 0;
};

class PartyDialog : public Dialog {
public:
    virtual void enableNearbySearch(bool enabled) = 0;
};

class PartyInfoDialog : public Dialog {
public:
    virtual void setNearbyCheckBox(bool ticked) = 0;
};

// It is empty until the player's record has come.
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
    virtual void refreshPlayerAvatar() = 0;  // the own card has come
};

class PromotionDialog : public Dialog {
public:
    virtual void showPromotionDialog(const std::string& pictureUrl, const std::string& link) = 0;
};
