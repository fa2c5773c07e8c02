#pragma once

#include <string>

#include "controller/screens/screen.h"
#include "engine/core/handler.h"
#include "session/popup_type.h"

struct LoginDetailsStruct;
struct YarvelPlayerStruct;

// The controller holds at most one dialog for each of these.
enum class DialogSlot {
    Message,
    TimedMessage,
    Input,  // with two buttons
    OneButton,
    Quit,  // the back key's question
    Info,  // a player's profile
    Login,
    Party,
    PartyInfo,
    EnergyByInvite,
    EditGuestName,
    Promotions,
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
        case DialogSlot::Info:
        case DialogSlot::PartyInfo:
        case DialogSlot::EditGuestName:  // a newcomer is asked only once, and panels open by themselves too
        case DialogSlot::Promotions:
            return {true, true, false};
        case DialogSlot::OneButton:
        case DialogSlot::Login:
        case DialogSlot::Party:
        case DialogSlot::EnergyByInvite:
            return {true, true, true};
    }
    return {};
}

// A modal dialog. The controller makes it, adds it to the main layer and then fills it by one of these operations.
class Dialog : public Screen {
public:
    // True for the positive or the only button. It may remove the dialog, so call a copy and touch nothing afterwards.
    using Answer = engine::Handler<bool>;

    virtual void setPopUpType(POPUP_TYPE type) = 0;
    virtual POPUP_TYPE getPopUpType() const = 0;
    virtual void setMessage(POPUP_TYPE type, const std::string& text) = 0;
    virtual void setMessageLabel(const std::string& text) = 0;  // only the text changes
    virtual void dismissDialogIn(int seconds) = 0;              // by removeMessageDialogWithTimeout
    virtual void showPositiveNegativeButtons(Answer onAnswer, const std::string& positive,
                                             const std::string& negative) = 0;
    virtual void showOneButtonPopup(Answer onPress, const std::string& buttonFrame) = 0;

    // The details are null before the first configuration.
    virtual void showLoginPopupButtons(const LoginDetailsStruct* details, bool flag, const std::string& text) = 0;
    virtual void editGuestNameDialog() = 0;
    virtual void refreshPlayerAvatar() = 0;  // the own card has come
    virtual void showPromotionDialog(const std::string& pictureUrl, const std::string& link) = 0;

    virtual void joinPartyDialog() = 0;
    virtual void enableNearbySearch(bool enabled) = 0;
    virtual void partyInfoDialog() = 0;
    virtual void setNearbyCheckBox(bool ticked) = 0;

    virtual void showProfileInfo(const std::string& playerId) = 0;
    virtual void updateProfileInfo(const YarvelPlayerStruct& player) = 0;
    virtual void updateProfileScrollView() = 0;

    virtual void getEnergyByInvite() = 0;
    virtual void showOrHideLoadingIcon(bool show) = 0;

    virtual void cancelDownloads() = 0;
    virtual void removeDialog() = 0;
    virtual void removeDialogWithAnimation() = 0;
};
