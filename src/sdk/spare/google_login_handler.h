#pragma once

#include <functional>

#include "sdk/google_account.h"

// Signs the player in with a Google account, without Google Play Games. The callback is kept after the first result,
// and is also called for all later results.
class GoogleLoginHandler final : public GoogleAccount, public quobi::SingleBridge<GoogleLoginHandler> {
public:
    GoogleLoginHandler() : GoogleAccount("GoogleLoginHandler", "GoogleLoginManager") {}

    void login(std::function<void(int code, bool success)> callback) {
        callback_ = std::move(callback);
        ask("login");
    }

    void onActionResult(engine::UserPlugin*, int code, const char*) override {
        logResult(code);
        if (callback_ && (code == LoggedIn || code == LoginFailed)) callback_(code, code == LoggedIn);
    }

private:
    std::function<void(int, bool)> callback_;
};
