#pragma once

#include <string>

#include "dialogs/pop_up_dialog.h"

// Offers a guest to log in with Google for a reward. Players with a social login also get a button to share the game.
class LoginPopUp : public PopUpDialogOf<LoginDialog> {
public:
    LoginPopUp() : PopUpDialogOf(DialogSlot::Login) {}

    // Creates the content. If `isInfoOnly` is true, the dialog is smaller, has a close button and does not offer a
    // login. It then shows `text` instead of the usual text, unless `text` is empty.
    void showLoginPopupButtons(const LoginDetailsStruct* details, bool isInfoOnly, const std::string& text) override;
};
