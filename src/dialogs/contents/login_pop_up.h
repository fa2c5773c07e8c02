#pragma once

#include <string>

#include "dialogs/pop_up_dialog.h"

// Offers a guest the Google login and its reward, and any other player a way to share the game. It is built from what
// is known when it opens, and keeps no state.
class LoginPopUp : public PopUpDialogOf<LoginDialog> {
public:
    LoginPopUp() : PopUpDialogOf(DialogSlot::Login) {}

    // `onlyTells` is for a feature that needs a login: a lower panel with `text` and a close button, and no offer.
    void showLoginPopupButtons(const LoginDetailsStruct* details, bool onlyTells, const std::string& text) override;
};
