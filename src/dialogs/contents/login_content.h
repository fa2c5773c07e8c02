#pragma once

#include <string>

#include "dialogs/frame/dialog_content.h"

struct LoginDetailsStruct;

// Offers a guest the Google login and its reward; who is logged in may share the game. It is built from what is known
// when it opens, and keeps no state.
class LoginContent : public DialogContent {
public:
    // `onlyTells` is for a feature that needs a login: a lower panel with `text` and a close button, and no offer.
    LoginContent(DialogFrame& frame, const LoginDetailsStruct* details, bool onlyTells, const std::string& text);
};
