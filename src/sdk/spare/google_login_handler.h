#pragma once

#include <functional>

#include "sdk/google_sign_in_handler.h"

// Signs the player in with a Google account, without Google Play Games. The callback is kept after the first result of
// a login, and is called again if Java reports another one.
class GoogleLoginHandler final : public GoogleSignInHandler, public quobi::SdkSingleton<GoogleLoginHandler> {
public:
    GoogleLoginHandler() : GoogleSignInHandler("GoogleLoginHandler", "GoogleLoginManager") {}

    void login(std::function<void(int code, bool success)> callback) {
        callback_ = std::move(callback);
        callMethod("login");
    }

    void onActionResult(engine::SignInPlugin*, int code, const char*) override {
        logLoginResult(code);
        if (callback_ && (code == LoggedIn || code == LoginFailed)) callback_(code, code == LoggedIn);
    }

private:
    std::function<void(int, bool)> callback_;
};
